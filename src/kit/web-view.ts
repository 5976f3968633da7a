import { Capacitor, registerPlugin } from '@capacitor/core'
import type { InAppBrowserPlugin, WebViewOptions } from '@capacitor/inappbrowser'
import { resultUnlessClosed } from './result-unless-closed'

const InAppBrowser = registerPlugin<InAppBrowserPlugin>('InAppBrowser')

/** Settings of the web view. On iPhones, the plugin requires every field. */
const options: WebViewOptions = {
  showToolbar: true,
  showURL: false,
  showNavigationButtons: true,
  leftToRight: false,
  toolbarPosition: 0, // at the top
  closeButtonText: '关闭',
  clearCache: false,
  clearSessionCache: false,
  mediaPlaybackRequiresUserAction: false,
  customWebViewUserAgent: null,
  android: { allowZoom: false, hardwareBack: true, pauseMedia: true, isIsolated: true },
  iOS: {
    allowOverScroll: true,
    enableViewportScale: false,
    allowInLineMediaPlayback: true,
    surpressIncrementalRendering: false,
    viewStyle: 2, // full screen
    animationEffect: 2, // slides in from below
    allowsBackForwardNavigationGestures: true,
  },
}

/**
 * Whether outside pages can open in a web view of their own, which only the phone app has. A frame in our page can't
 * replace it: an iPhone would let outside pages use the phone's features, and many sites refuse to be shown in frames.
 */
export const hasWebView = (): boolean => Capacitor.isPluginAvailable('InAppBrowser')

/** Opens an outside page, and resolves when the shopper has closed it. */
export async function openWebPage(url: string): Promise<void> {
  let handleClosed = () => {}
  const closed = new Promise<void>((resolve) => (handleClosed = resolve))
  const listener = await InAppBrowser.addListener('browserClosed', handleClosed)
  try {
    await InAppBrowser.openInWebView({ url, options })
    await resultUnlessClosed(closed)
  } finally {
    void listener.remove()
  }
}
