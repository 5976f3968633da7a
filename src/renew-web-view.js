/**
 * Asks for an update if Android's web view is too old for the app. Runs first of all scripts, and on the oldest phones,
 * too, so it uses only old JavaScript.
 */
window.tellToRenew = function (oldest) {
  var version = /Chrome\/(\d+)/.exec(navigator.userAgent)
  if (!version || Number(version[1]) >= oldest) return
  var notice =
    '手机的网页组件版本过低，请在应用商店更新“Android System WebView”，或将手机系统升级到最新版本，然后重新打开 Lumeno'
  document.write('<p style="margin: 40vh 32px 0; font-size: 16px; text-align: center">' + notice + '</p>')
  document.write('<plaintext hidden>') // turns the rest of the page into text, so that the app's scripts don't run
  if (window.Capacitor) window.Capacitor.nativePromise('SplashScreen', 'hide')
}
