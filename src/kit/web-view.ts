import { Capacitor, registerPlugin } from '@capacitor/core'
import type { InAppBrowserPlugin, WebViewOptions } from '@capacitor/inappbrowser'
import { answerOrReturn } from './answer-or-return'

const InAppBrowser = registerPlugin<InAppBrowserPlugin>('InAppBrowser')

/** The iPhone's side of the plugin asks for every one of them. */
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
    viewStyle: 2, // the whole screen
    animationEffect: 2, // from below
    allowsBackForwardNavigationGestures: true,
  },
}

/**
 * Phones have a web view for outside pages: in a frame of ours an iPhone would let them call the phone's features, and
 * many sites refuse to be framed. A browser has none.
 */
export const hasWebView = (): boolean => Capacitor.isPluginAvailable('InAppBrowser')

/** Resolves when the shopper has closed the page. */
export async function visitWebPage(url: string): Promise<void> {
  let close = () => {}
  const closed = new Promise<void>((resolve) => (close = resolve))
  const listener = await InAppBrowser.addListener('browserClosed', close)
  try {
    await InAppBrowser.openInWebView({ url, options })
    await answerOrReturn(closed)
  } finally {
    void listener.remove()
  }
}
