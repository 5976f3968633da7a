/*
 * Finds out what the app's native plugins offer by reading their source code in node_modules with
 * regular expressions. The folders come from the packages that the app depends on, and each source
 * file yields one plugin or none. The simulated phone uses the result to reject calls to methods
 * that a real phone wouldn't have. Permissions are gathered in the same way from the Android
 * manifests, then adjusted by the app's own lists. The plugins are read once for each platform and
 * then kept.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { androidPermissions, refusedPermissions } from '../../scripts/android-permissions.mjs'

export type Platform = 'android' | 'ios'

export interface NativePlugin {
  name: string
  methods: { name: string; rtype?: 'promise' | 'callback' }[]
  /** Permissions by their names in the plugin. Each stands for one or more of the system's permissions. */
  permissions: Record<string, string[]>
}

/**
 * Plugins have these methods from their base class, so their own sources needn't mention them.
 */
const inheritedMethods: NativePlugin['methods'] = [
  { name: 'addListener' },
  { name: 'removeListener' },
  { name: 'removeAllListeners', rtype: 'promise' },
  { name: 'checkPermissions', rtype: 'promise' },
  { name: 'requestPermissions', rtype: 'promise' },
]

const readPackage = (folder: string) => JSON.parse(readFileSync(`${folder}/package.json`, 'utf8'))

/** Returns the folders of the app's packages that contain code for this phone. */
function nativeFolders(platform: Platform): string[] {
  const shell = { android: '@capacitor/android/capacitor', ios: '@capacitor/ios/Capacitor' }[platform]
  const packages = Object.keys(readPackage('.').dependencies).map((name) => `node_modules/${name}`)
  // Packages without native code for this platform get undefined as their source folder, and are
  // dropped in the next step.
  const sources = packages.map((folder) => [folder, readPackage(folder).capacitor?.[platform]?.src])
  return [`node_modules/${shell}`, ...sources.filter(([, src]) => src).map((parts) => parts.join('/'))]
}

function readSources(platform: Platform): string[] {
  // Matched against paths relative to the package's native folder, so the iPhone pattern leaves
  // out files whose path starts with Tests.
  const isSource = { android: /^src\/main\/.*\.(java|kt)$/, ios: /^(?!Tests).*\.swift$/ }[platform]
  return nativeFolders(platform).flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => isSource.test(file))
      .map((file) => readFileSync(`${folder}/${file}`, 'utf8')),
  )
}

/**
 * The order of the cases gives the default: a text ending in "none" gives undefined, one ending in
 * "callback" gives 'callback', and anything else, even a missing text, gives 'promise'.
 */
const returnType = (text = '') => (/none$/i.test(text) ? undefined : /callback$/i.test(text) ? 'callback' : 'promise')

function readAndroidPlugin(source: string): NativePlugin | undefined {
  // The settings may contain parentheses one level deep, as each Permission(...) within them has
  // its own. Without a match the empty array leaves the name undefined, and the file counts as
  // having no plugin.
  const [, settings = '', name] =
    /^@CapacitorPlugin\s*(\((?:[^()]|\([^()]*\))*\))?[^{]*?class\s+(\w+)/m.exec(source) ?? []
  if (!name) return
  // An alias may be a constant instead of a text. With LOCATION = "location" in the source, the
  // word LOCATION gives location; a word without such a definition is returned as it is.
  const valueOfConstant = (word: string) => new RegExp(`\\b${word}\\b[^"\\n]*= "(\\w+)"`).exec(source)?.[1] ?? word
  const permissions = [...settings.matchAll(/Permission\(\s*strings = [[{]([^\]}]*)[\]}],\s*alias = "?([\w.]+)/g)]
  return {
    name: /[(\s]name = "(\w+)"/.exec(settings)?.[1] ?? name,
    methods: [...source.matchAll(/@PluginMethod(?:\((.*?)\))?\s[^]*?\b(?:void|fun)\s+(\w+)/g)].map(
      ([, returns, name]) => ({ name, rtype: returnType(returns) }),
    ),
    permissions: Object.fromEntries(
      permissions.map(([, names, alias]) => [
        valueOfConstant(alias.split('.').at(-1)!),
        [...names.matchAll(/permission\.(\w+)/g)].map(([, name]) => name),
      ]),
    ),
  }
}

/**
 * The permissions stay empty, because the simulated phone takes them from the Android plugin of
 * the same name.
 */
function readApplePlugin(source: string): NativePlugin | undefined {
  const name = /jsName = "(\w+)"/.exec(source)?.[1]
  if (!name) return
  // Some methods exist only to report that an iPhone doesn't support them.
  const isUnimplemented = (method: string) => new RegExp(`func ${method}\\(.*\\{\\s*call\\.unimplemented`).test(source)
  const methods = [...source.matchAll(/\(name: "(\w+)", returnType: (\w+)/g)]
    .map(([, name, returns]) => ({ name, rtype: returnType(returns) }) as const)
    .filter(({ name }) => !isUnimplemented(name))
  return { name, methods, permissions: {} }
}

const pluginsByPlatform: Partial<Record<Platform, NativePlugin[]>> = {}

/** Returns the plugins that the app can call on a phone, as found in their source code. */
export const readPlugins = (platform: Platform): NativePlugin[] =>
  (pluginsByPlatform[platform] ??= readSources(platform).flatMap((source) => {
    const plugin = platform === 'ios' ? readApplePlugin(source) : readAndroidPlugin(source)
    if (!plugin) return []
    // A later entry of the same name replaces an earlier one, so a plugin's own declaration of a
    // method wins over the inherited one.
    const methods = new Map([...inheritedMethods, ...plugin.methods].map((method) => [method.name, method]))
    return { ...plugin, methods: [...methods.values()] }
  }))

/**
 * Returns the permissions in the finished app's manifest that apply to this version of Android. The app's own entries
 * replace those of its plugins.
 */
export function readPermissions(androidVersion: number): Set<string> {
  const manifests = nativeFolders('android').map((folder) => `${folder}/src/main/AndroidManifest.xml`)
  const declaredPermissions = manifests
    .filter(existsSync)
    .flatMap((file) => [
      ...readFileSync(file, 'utf8').matchAll(
        /<uses-permission android:name="android\.permission\.(\w+)"(?: android:maxSdkVersion="(\d+)")?/g,
      ),
    ])
  // Maps each permission to the last Android version it applies to. One declared with
  // maxSdkVersion 32 gets 32 and is left out for version 35; one without a limit gets Infinity and
  // stays.
  const lastVersions = new Map(declaredPermissions.map(([, name, version]) => [name, Number(version ?? Infinity)]))
  for (const { name, maxSdkVersion = Infinity } of androidPermissions) lastVersions.set(name, maxSdkVersion)
  // Comes last, so that a refused permission is gone even if a plugin or the app's own list
  // declares it.
  for (const name of refusedPermissions) lastVersions.delete(name)
  return new Set([...lastVersions.keys()].filter((name) => lastVersions.get(name)! >= androidVersion))
}
