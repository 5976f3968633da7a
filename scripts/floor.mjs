/** The oldest phones that the app runs on: Android's web view and the iPhone's system. */
export const floor = { webview_android: 109, safari_ios: 16.4 }

/** For Vite: what the syntax of scripts and styles has to suit. */
export const target = [`chrome${floor.webview_android}`, `ios${floor.safari_ios}`]
