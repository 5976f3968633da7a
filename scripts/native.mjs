// `npm run native`: builds the app and makes or updates the projects for Android Studio and Xcode, android/ and ios/.
import { execFileSync } from 'node:child_process'
import { copyFileSync, existsSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { loadEnv } from 'vite'
import { androidPermissions, refusedPermissions } from './android-permissions.mjs'
import { findChromium } from './chromium.mjs'
import { oldestVersions } from './oldest-versions.mjs'
import { linkSchemes } from './link-schemes.mjs'

const { version } = JSON.parse(readFileSync('package.json', 'utf8'))
const versionCode = 1300
const background = '#f5f5f5'
const red = '#ff0000'

// Runs a script with Node.js. On Windows, `npm` and `npx` can't be started by these names, since their files end in
// ".cmd".
const runScript = (script, ...args) => execFileSync(process.execPath, [script, ...args], { stdio: 'inherit' })
// Runs Capacitor's commands with Node.js 24, since they don't run with the oldest version that the rest of the project
// supports.
const runCapacitor = (...args) =>
  runScript(process.env.npm_execpath, 'exec', '--yes', '--package=node@24', '--', 'cap', ...args)

function editFile(file, change) {
  writeFileSync(file, change(readFileSync(file, 'utf8')))
}

/** Inserts lines before the last `anchor`. They replace the lines that an earlier run has inserted there. */
function setLinesBefore(text, anchor, lines) {
  const [start, end] = ['<!-- set by npm run native -->', '<!-- end -->']
  const anchorIndexIn = (source) => source.lastIndexOf(anchor)
  const old = text.lastIndexOf(start, anchorIndexIn(text))
  const isOurs = old >= 0 && text.slice(text.indexOf(end, old) + end.length, anchorIndexIn(text)).trim() === ''
  const rest = isOurs ? text.slice(0, old) + text.slice(anchorIndexIn(text)) : text
  return `${rest.slice(0, anchorIndexIn(rest))}${start}\n${lines.trim()}\n${end}\n${rest.slice(anchorIndexIn(rest))}`
}

const permissionTag = (name, more = '') => `<uses-permission android:name="android.permission.${name}"${more} />`
const permissions = [
  ...androidPermissions.map(({ name, maxSdkVersion }) =>
    permissionTag(name, maxSdkVersion && ` android:maxSdkVersion="${maxSdkVersion}"`),
  ),
  ...refusedPermissions.map((name) =>
    permissionTag(name, ' xmlns:tools="http://schemas.android.com/tools" tools:node="remove"'),
  ),
]

function setUpAndroid() {
  // The plugins for the scanner and the in-app browser need at least API level 26, which is Android 8.
  editFile('android/variables.gradle', (text) => text.replace(/minSdkVersion = .*/, 'minSdkVersion = 26'))
  copyFileSync('scripts/native/MainActivity.java', 'android/app/src/main/java/com/varnel/lumeno/MainActivity.java')
  editFile('android/app/build.gradle', (text) =>
    text.replace(/versionCode .*/, `versionCode ${versionCode}`).replace(/versionName .*/, `versionName "${version}"`),
  )
  editFile('android/app/src/main/res/values/styles.xml', (text) =>
    setLinesBefore(text, '</style>', `<item name="windowSplashScreenBackground">${background}</item>`),
  )
  editFile('android/app/src/main/res/values/ic_launcher_background.xml', (text) => text.replace(/>#\w+</, `>${red}<`))
  editFile('android/app/src/main/AndroidManifest.xml', (text) => {
    const withLinks = setLinesBefore(
      text
        // Switches off backups. Otherwise, a phone onto which somebody restores the backup would be logged in.
        .replace('android:allowBackup="true"', 'android:allowBackup="false"')
        .replace(/<activity(?! android:screenOrientation)/, '<activity android:screenOrientation="portrait"'),
      '</activity>',
      `
<intent-filter>
    <action android:name="android.intent.action.VIEW" />
    <category android:name="android.intent.category.DEFAULT" />
    <category android:name="android.intent.category.BROWSABLE" />
    ${linkSchemes.android.map((scheme) => `<data android:scheme="${scheme}" />`).join('\n    ')}
</intent-filter>`,
    )
    return setLinesBefore(
      withLinks,
      '</manifest>',
      `
${permissions.join('\n')}
<uses-feature android:name="android.hardware.camera" android:required="false" />
<queries>
    <package android:name="com.tencent.mm" />
    <package android:name="com.eg.android.AlipayGphone" />
    <intent><action android:name="android.media.action.IMAGE_CAPTURE" /></intent>
    <intent><action android:name="android.media.action.VIDEO_CAPTURE" /></intent>
</queries>`,
    )
  })
}

/** Texts that the iPhone shows when it asks for a permission. They say what the permission is for. */
const reasons = {
  NSLocationWhenInUseUsageDescription: '用于更新您所在地区的商品库存，并推荐附近的商品和门店',
  NSLocationAlwaysAndWhenInUseUsageDescription: '用于更新您所在地区的商品库存，并推荐附近的商品和门店',
  NSCameraUsageDescription: '用于扫描商品条码，以及拍摄并上传图片和视频',
  NSMicrophoneUsageDescription: '用于拍摄视频时录制声音',
  NSPhotoLibraryUsageDescription: '用于选取头像、评价和帖子中的图片与视频',
  NSPhotoLibraryAddUsageDescription: '用于将海报和图片保存到您的相册',
  NSContactsUsageDescription: '用于填写收货地址时选取联系人的电话号码',
  NSMotionUsageDescription: '用于识别“摇一摇”',
}

const plistArray = (items) => `<array>${items.map((item) => `<string>${item}</string>`).join('')}</array>`

/**
 * Adds the privacy information to the Xcode project. Xcode packs only files that are in four lists of the project. The
 * template's config.xml is in all four, so this function copies its lines for our file.
 */
function withPrivacyInfo(project) {
  const name = 'PrivacyInfo.xcprivacy'
  if (project.includes(name)) return project
  return project.replace(
    /^.*\/\* config\.xml.*\n/gm,
    (line) => line + line.replaceAll('config.xml', name).replaceAll('2FAD976', '2FAD977'),
  )
}

function setUpIos() {
  copyFileSync('scripts/native/PrivacyInfo.xcprivacy', 'ios/App/App/PrivacyInfo.xcprivacy')
  editFile('ios/App/App.xcodeproj/project.pbxproj', (text) =>
    withPrivacyInfo(text)
      .replace(/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`)
      .replace(/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode};`)
      .replace(/IPHONEOS_DEPLOYMENT_TARGET = .*;/g, `IPHONEOS_DEPLOYMENT_TARGET = ${oldestVersions.safari_ios};`),
  )
  const texts = Object.entries(reasons).map(([key, reason]) => `<key>${key}</key><string>${reason}</string>`)
  editFile('ios/App/App/Info.plist', (text) =>
    setLinesBefore(
      text
        .replace(/(<key>CFBundleDevelopmentRegion<\/key>\s*<string>)\w+/, '$1zh_CN')
        .replace(
          /(<key>UISupportedInterfaceOrientations(?:~ipad)?<\/key>\s*)<array>[^]*?<\/array>/g,
          `$1${plistArray(['UIInterfaceOrientationPortrait'])}`,
        ),
      '</dict>',
      `
${texts.join('\n')}
<key>CFBundleURLTypes</key>
<array><dict><key>CFBundleURLSchemes</key>${plistArray(linkSchemes.ios)}</dict></array>
<key>LSApplicationQueriesSchemes</key>
${plistArray(['weixin', 'weixinULAPI', 'alipay', 'alipays', 'mqq'])}
<key>UIStatusBarStyle</key>
<string>UIStatusBarStyleDarkContent</string>
<!-- The store takes an iPad's app that doesn't turn only when it never shares the screen. -->
<key>UIRequiresFullScreen</key>
<true/>`,
    ),
  )
}

/** Replaces all icons and splash pictures of the projects by our own icon, each in its size. */
async function drawIcons(browser) {
  const page = await browser.newPage()
  const icon = readFileSync('public/icon.svg', 'utf8')
  for (const folder of ['android/app/src/main/res', 'ios/App/App/Assets.xcassets']) {
    for (const name of readdirSync(folder, { recursive: true }).filter((file) => file.endsWith('.png'))) {
      const file = `${folder}/${name}`
      const head = readFileSync(file)
      const [width, height] = [head.readUInt32BE(16), head.readUInt32BE(20)]
      const isSplash = /splash/i.test(name)
      // Android draws this picture over a background of its own, and cuts both to the launcher's shape, such as a
      // circle.
      const isForeground = name.includes('foreground')
      const part = isSplash ? 0.2 : isForeground ? 2 / 3 : 1
      const ground = isSplash ? background : isForeground ? 'none' : `linear-gradient(135deg, #ff774d, ${red})`
      await page.setViewportSize({ width, height })
      await page.setContent(`
        <style>
          body { display: grid; height: 100vh; margin: 0; place-items: center; background: ${ground} }
          svg { width: ${Math.min(width, height) * part}px; height: auto }
        </style>${isForeground ? icon.replace(/<rect.*/, '') : icon}`)
      await page.screenshot({ path: file, omitBackground: isForeground })
    }
  }
}

const browser = await chromium.launch({ executablePath: findChromium() }).catch(() => undefined)

runScript('node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn')
for (const platform of ['android', 'ios']) runCapacitor(existsSync(platform) ? 'sync' : 'add', platform)
setUpAndroid()
setUpIos()
if (browser) {
  await drawIcons(browser)
  await browser.close()
} else console.warn('Chromium was not found: the icons stay those of the template. CHROMIUM can name it.')

// Settings without which a part of the app doesn't work, each with the effect. The warnings come last, since the output
// of the other tools would hide them.
const missing = {
  VITE_API_BASE_URL: 'the app will look for its back end on the phone itself.',
  VITE_FIELD_PUBLIC_KEY: 'nobody can log in, unless the back end answers /membra-web/public/fieldkey/get.',
  VITE_PAYMENT_MINI_PROGRAM_ID: 'nobody can pay by WeChat.',
  VITE_ALIPAY_APP_ID: 'nobody can pay by Alipay.',
  VITE_FILING_NUMBER: '"关于我们" shows no filing number, which the law asks for.',
}
const settings = loadEnv('production', '.')
for (const [name, effect] of Object.entries(missing)) if (!settings[name]) console.warn(`${name} is not set: ${effect}`)
