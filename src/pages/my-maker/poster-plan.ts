/*
 * Turns a maker's details into a list of positioned texts, images and boxes for a poster of 702 by
 * 968. Most items have fixed coordinates, while the invitation lines take their height from the
 * item before them, so the order of the list is part of the layout. The tab only changes the
 * wording of the invitation.
 */
import type { MakerInfo } from '@/api/maker'
import type { PosterPlan } from '@/shop/share/use-poster'
import type { PosterBox, PosterImage, PosterItem, PosterText } from '@/utils/picture'

/**
 * posterPlan uses the first two lines of an entry, so a third would not be drawn. A tab without an
 * entry makes the call there throw.
 */
const invitationTexts: Record<number, (name: string) => string[]> = {
  1: (name) => [`好物多多,${name}邀请你来体验`],
  2: (name) => [`${name}邀请你来成为创客`, '去分享好物,获得佣金'],
  3: (name) => [`${name}邀请你来入驻商城`],
}

interface Invitation {
  maker: Pick<MakerInfo, 'makerNum' | 'nickname' | 'name' | 'headPicUrl'>
  /** URL of the poster's main picture. */
  content?: string
  /** Picture of the QR code. */
  code: string
  /** Profile picture for makers who haven't uploaded one. */
  avatar: string
}

/** Returns the layout of a maker's poster. `tab` says whom the poster invites. 1: members. 2: makers. 3: merchants. */
export function posterPlan(tab: number, { maker, content, code, avatar }: Invitation): PosterPlan {
  const family = 'PingFangSC, PingFang SC'
  const name = maker.nickname || maker.name || ''
  // Returns a callback that computes y from the `ey` of the box passed to it: with ey at 850 and a
  // distance of 16, the line starts at 866.
  const belowPreviousBox =
    (distance: number) =>
    ({ ey }: PosterBox) => ({ y: ey + distance })
  // Shared by the main picture and the white box that replaces it, so the rest stays in place
  // without a picture. It ends at 100 + 682 = 782, which puts the maker's number at 814.
  const frame = { x: 32, y: 100, w: 636, h: 682, r: 10 }
  const rounded: Partial<PosterImage> = { drawType: 'rect', borderType: ['tl', 'tr'] }
  // The first line may reach x = 512 and the second x = 332, so both end left of the QR code,
  // which starts at 534.
  const [first, second] = invitationTexts[tab](name).map((text, index): PosterText => ({
    type: 'text',
    text,
    x: 32,
    w: index ? 300 : 480,
    color: '#666666',
    font: { size: 26, family },
    line: { height: 30 },
    callBack: belowPreviousBox(index ? 8 : 16),
  }))
  // `first` has to follow the maker's number, and `second` has to follow `first`, because each is
  // placed below the item before it.
  const items: (PosterItem | undefined)[] = [
    { type: 'image', drawType: 'rect', src: '/icon.svg', x: 32, y: 14, w: 64, h: 64, r: 10 },
    {
      type: 'text',
      text: 'Lumeno',
      x: 112,
      y: 30,
      w: 284,
      color: '#262626',
      font: { size: 28, weight: 'bold', family },
      line: { height: 34 },
    },
    { type: 'image', drawType: 'arc', src: maker.headPicUrl || avatar, x: 630, y: 22, w: 40, h: 40 },
    {
      type: 'text',
      text: name || '  ',
      x: 400,
      y: 30,
      w: 214,
      color: '#989FA7',
      font: { size: 24, family },
      line: { height: 30, num: 1 },
      textAlign: 'right',
    },
    content ? { type: 'image', src: content, ...frame, ...rounded } : { type: 'rect', color: '#ffffff', ...frame },
    {
      type: 'text',
      text: `推荐码：${maker.makerNum ?? ''}`,
      x: 32,
      y: frame.y + frame.h + 32,
      w: 300,
      color: '#262626',
      font: { size: 28, weight: 'bold', family },
    },
    first,
    second,
    { type: 'image', src: code, x: 534, y: 808, w: 136, h: 136, r: 10, ...rounded },
  ]
  // Invitations with one line leave `second` undefined, and the filter removes it.
  return { width: 702, height: 968, radius: 10, items: items.filter((item) => !!item) }
}
