import { addUnit, toBackground, toTextColor, styleText } from '@/utils/theme'
import { findPreset, type TagPreset } from './presets'

interface TagSettings {
  type: string
  size: string
  plain: boolean
  round: boolean
  mark: boolean
  marginRight: number | string
  bg: string
}

const cachedLooks = new Map<string, ReturnType<typeof createTagLook>>()

/** Returns the look of a tag. Looks are cached, since a list of products shows the same few tags hundreds of times. */
export function tagLookOf(settings: TagSettings) {
  const key = Object.values(settings).join()
  if (!cachedLooks.has(key)) cachedLooks.set(key, createTagLook(settings))
  return cachedLooks.get(key)!
}

function createTagLook({ type, size, plain, round, mark, marginRight, bg }: TagSettings) {
  const isSimple = ['primary', 'info', 'success', 'danger', 'warning', 'default'].includes(type)
  const preset = isSimple ? undefined : findPreset(type, size)
  /** Height in rpx, if `size` is a text such as "h24". */
  const fixedHeight = /^h(\d+)$/.exec(size)?.[1]
  const classes = [
    preset ? `tag tag--${preset.kind}` : `tag tag--simple tag--${type}`,
    size && `tag--${size}`,
    plain && 'tag--plain',
    mark && 'tag--mark',
    preset?.kind === 'leaf' && 'cms-ground', // the label of a coupon looks the same at night, as the coupon does
  ]
  return {
    text: preset?.text ?? '',
    icon: preset?.icon,
    isStamp: ['status', 'store', 'product', 'group'].includes(preset?.kind ?? ''),
    isSolid: preset?.color === '#fff',
    /** Whether the tag's text needs no element of its own within the tag. */
    isBare: !!preset && !preset.icon && preset.kind !== 'mooshine',
    classes: classes.filter(Boolean).join(' '),
    style: styleText({
      ...(preset && presetStyleOf(preset, plain, bg)),
      ...(fixedHeight && { 'min-height': addUnit(fixedHeight) }),
      ...(round && { 'border-radius': addUnit(16) }),
      'margin-right': addUnit(marginRight),
    }),
  }
}

function presetStyleOf({ kind, background = '', ...preset }: TagPreset, plain: boolean, bg: string) {
  // Uses the first colour of a gradient, since a text can't have a gradient as its colour.
  const ink = toTextColor(/#\w+/.exec(background)?.[0] ?? background)
  const ground = preset.color === '#fff' ? toBackground(background) : background
  const decoration = bg || ground
  return {
    width: addUnit(preset.width),
    'min-width': addUnit(preset.minWidth),
    'min-height': addUnit(preset.height),
    padding: preset.padding !== undefined && `0 ${addUnit(preset.padding)}`,
    'border-radius': ['tag', 'coupon'].includes(kind) && addUnit(preset.radius),
    '--background': plain && ink ? 'var(--cf)' : kind === 'other' ? decoration : ground,
    '--decoration': decoration,
    color: plain && ink ? ink : preset.color,
    'font-size': addUnit(preset.textSize),
    'letter-spacing': !!preset.letterSpacing && addUnit(preset.letterSpacing),
  }
}
