import type { CapacitorConfig } from '@capacitor/cli'

const background = '#f5f5f5'

const config: CapacitorConfig = {
  appId: 'com.varnel.lumeno',
  appName: 'Lumeno',
  webDir: 'dist',
  appendUserAgent: 'Lumeno',
  backgroundColor: background,
  plugins: {
    // The app draws beneath the system's bars. LIGHT means dark text on them.
    SystemBars: { insetsHandling: 'css', initialViewportFitValueHint: 'cover', style: 'LIGHT' },
    // The app itself closes the splash screen, as soon as its first page is drawn.
    SplashScreen: { launchAutoHide: false, launchFadeOutDuration: 0, backgroundColor: background },
  },
}

export default config
