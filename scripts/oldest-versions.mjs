/** Oldest versions that the app supports: Android's web view, and iOS. */
export const oldestVersions = { webview_android: 109, safari_ios: 16.4 }

/** Oldest browsers for which Vite translates scripts and styles. */
export const buildTarget = [`chrome${oldestVersions.webview_android}`, `ios${oldestVersions.safari_ios}`]
