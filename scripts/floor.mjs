/** Oldest versions that the app supports: Android's web view, and iOS. */
export const floor = { webview_android: 109, safari_ios: 16.4 }

/** Oldest browsers for which Vite translates scripts and styles. */
export const target = [`chrome${floor.webview_android}`, `ios${floor.safari_ios}`]
