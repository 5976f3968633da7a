/*
 * Gathers the raw SVG text of the icons that the first script leaves out, together with a few
 * drawings composed here. `fetchGlyphs` in `index.ts` imports this module dynamically and keeps it
 * in a shallow ref, where `findGlyphShapes` looks up a name in `lateGlyphs`. `lateLabels` is
 * exported again from here, so that one import brings both the drawings and their spoken names. A
 * static import of this module from the first script would pull all these icons into that script.
 * With `?raw`, an import gives a string, which the helpers of `shapes` can put into another
 * drawing.
 */
import addCircle from '~icons/mingcute/add-circle-line?raw'
import addCircleFill from '~icons/mingcute/add-circle-fill?raw'
import alarm from '~icons/mingcute/alarm-1-line?raw'
import arrowDownCircleFill from '~icons/mingcute/arrow-down-circle-fill?raw'
import arrowRightCircle from '~icons/mingcute/arrow-right-circle-line?raw'
import arrowToUp from '~icons/mingcute/arrow-to-up-line?raw'
import arrowsDown from '~icons/mingcute/arrows-down-line?raw'
import arrowsUp from '~icons/mingcute/arrows-up-line?raw'
import bill from '~icons/mingcute/bill-line?raw'
import bin from '~icons/mingcute/delete-2-line?raw'
import bookmark from '~icons/mingcute/bookmark-line?raw'
import box from '~icons/mingcute/box-line?raw'
import briefcase from '~icons/mingcute/briefcase-line?raw'
import calendar from '~icons/mingcute/calendar-2-line?raw'
import camera from '~icons/mingcute/camera-2-line?raw'
import caretDownFilled from '~icons/tabler/caret-down-filled?raw'
import caretLeftFilled from '~icons/tabler/caret-left-filled?raw'
import caretRightFilled from '~icons/tabler/caret-right-filled?raw'
import caretUpFilled from '~icons/tabler/caret-up-filled?raw'
import cart from '~icons/mingcute/shopping-cart-1-line?raw'
import cellphone from '~icons/mingcute/cellphone-2-line?raw'
import check from '~icons/mingcute/check-line?raw'
import checkCircle from '~icons/mingcute/check-circle-line?raw'
import checkCircleFill from '~icons/mingcute/check-circle-fill?raw'
import classify from '~icons/mingcute/classify-2-line?raw'
import closeCircle from '~icons/mingcute/close-circle-line?raw'
import closeCircleFill from '~icons/mingcute/close-circle-fill?raw'
import coin from '~icons/mingcute/coin-2-line?raw'
import comment from '~icons/mingcute/comment-line?raw'
import computer from '~icons/mingcute/computer-line?raw'
import contacts from '~icons/mingcute/contacts-3-line?raw'
import coupon from '~icons/mingcute/coupon-line?raw'
import currencyCny from '~icons/mingcute/currency-cny-line?raw'
import ebike from '~icons/mingcute/ebike-line?raw'
import edit from '~icons/mingcute/edit-3-line?raw'
import eye from '~icons/mingcute/eye-2-line?raw'
import eyeClose from '~icons/mingcute/eye-close-line?raw'
import filter from '~icons/mingcute/filter-line?raw'
import fireFill from '~icons/mingcute/fire-fill?raw'
import foot from '~icons/mingcute/foot-line?raw'
import group from '~icons/mingcute/group-line?raw'
import happy from '~icons/mingcute/happy-line?raw'
import heart from '~icons/mingcute/heart-line?raw'
import heartFill from '~icons/mingcute/heart-fill?raw'
import home from '~icons/mingcute/home-4-line?raw'
import horn from '~icons/mingcute/horn-2-line?raw'
import left from '~icons/mingcute/left-line?raw'
import lightningFill from '~icons/mingcute/lightning-fill?raw'
import listCheck from '~icons/mingcute/list-check-3-line?raw'
import live from '~icons/mingcute/live-line?raw'
import lock from '~icons/mingcute/lock-line?raw'
import mail from '~icons/mingcute/mail-line?raw'
import minimize from '~icons/mingcute/minimize-line?raw'
import minusCircle from '~icons/mingcute/minus-circle-line?raw'
import minusCircleFill from '~icons/mingcute/minus-circle-fill?raw'
import more from '~icons/mingcute/more-1-line?raw'
import navigation from '~icons/mingcute/navigation-line?raw'
import notification from '~icons/mingcute/notification-line?raw'
import openWallet from '~icons/mingcute/wallet-4-line?raw'
import parcel from '~icons/mingcute/package-2-line?raw'
import pencilRuler from '~icons/mingcute/pencil-ruler-line?raw'
import phone from '~icons/mingcute/phone-line?raw'
import qrcode from '~icons/mingcute/qrcode-line?raw'
import question from '~icons/mingcute/question-line?raw'
import refresh from '~icons/mingcute/refresh-2-line?raw'
import refundCny from '~icons/mingcute/refund-cny-line?raw'
import report from '~icons/mingcute/report-line?raw'
import review from '~icons/mingcute/comment-2-line?raw'
import round from '~icons/mingcute/round-line?raw'
import ruler from '~icons/mingcute/ruler-line?raw'
import sad from '~icons/mingcute/sad-line?raw'
import safeLock from '~icons/mingcute/safe-lock-line?raw'
import scissors from '~icons/mingcute/scissors-line?raw'
import service from '~icons/mingcute/service-line?raw'
import send from '~icons/mingcute/send-plane-fill?raw'
import settings from '~icons/mingcute/settings-3-line?raw'
import shareForward from '~icons/mingcute/share-forward-line?raw'
import shoppingBag from '~icons/mingcute/shopping-bag-1-line?raw'
import shoppingCartPlus from '~icons/tabler/shopping-cart-plus?raw'
import sitemap from '~icons/mingcute/sitemap-line?raw'
import star from '~icons/mingcute/star-line?raw'
import starFill from '~icons/mingcute/star-fill?raw'
import store from '~icons/mingcute/store-line?raw'
import storefront from '~icons/mingcute/store-2-line?raw'
import thumbUp from '~icons/mingcute/thumb-up-2-line?raw'
import thumbUpFill from '~icons/mingcute/thumb-up-2-fill?raw'
import thumbUpWide from '~icons/mingcute/thumb-up-line?raw'
import time from '~icons/mingcute/time-line?raw'
import trendingDown from '~icons/mingcute/trending-down-line?raw'
import truck from '~icons/mingcute/truck-line?raw'
import up from '~icons/mingcute/up-line?raw'
import user from '~icons/mingcute/user-3-line?raw'
import userAdd from '~icons/mingcute/user-add-2-line?raw'
import userQuestion from '~icons/mingcute/user-question-line?raw'
import userX from '~icons/mingcute/user-x-line?raw'
import volumeOff from '~icons/mingcute/volume-off-line?raw'
import wallet from '~icons/mingcute/wallet-line?raw'
import warning from '~icons/mingcute/warning-line?raw'
import { toSvg, drawInRing, nestIcon, drawOnDisc } from './shapes'

export { lateLabels } from './late-labels'

/**
 * The outline is centred on the radius of 9 and is 2 wide, so it covers the range from 8 to 10 and
 * ends 2 units before the edge of a 24-unit square. `fill-opacity` fades only the inside, to 30 %,
 * while the outline stays opaque. Both parts use `currentColor`, so the ring follows the text
 * colour around it, unlike the white part of `checkedDisc`, which is fixed. The constant has to
 * stand above `lateGlyphs`, which reads it while the module loads.
 */
const disabledRing = toSvg(
  '<circle cx="12" cy="12" r="9" fill="currentColor" fill-opacity="0.3" stroke="currentColor" stroke-width="2"/>',
)

/**
 * A filled disc with a tick. The tick is a hole in the disc. A white disc below shows through this hole, and stays
 * white at night.
 */
const checkedDisc = toSvg(
  `<circle cx="12" cy="12" r="8" fill="#fff"/>${nestIcon(checkCircleFill, 'width="24" height="24"')}`,
)

/**
 * Keys are matched exactly, including capitals as in `PC`, and can differ from the import’s name:
 * `phone` draws the cellphone, `tellphone` the phone. Names may share a drawing, as `ask` and
 * `query` do. `findGlyphShapes` asks `firstScriptGlyphs` first, so a name that exists there is not
 * taken from here. Before this file has arrived, `bell` gives `undefined` and starts the loading;
 * when the shallow ref is set, a render that read it runs again and finds the string. The type
 * promises a string for every key, so the compiler won’t report a missing name.
 */
export const lateGlyphs: Record<string, string> = {
  'a-addcart': shoppingCartPlus,
  'a-smile2': happy,
  'address-list': contacts,
  'alarm-clock': alarm,
  'arrow-left': left,
  'arrow-up': up,
  ask: question,
  bargaining: scissors,
  bell: notification,
  cancellation: userX,
  category: classify,
  'category-list': listCheck,
  'check-checked': checkedDisc,
  'check-disabled': disabledRing,
  'check-normal': round,
  checked: checkedDisc,
  checkmark: check,
  'circle-cart': drawInRing(cart),
  'circle-close': closeCircle,
  'circle-fabulous': thumbUp,
  'circle-minus': minusCircle,
  'circle-plus': addCircle,
  'circle-sucess': checkCircle,
  'circle-warn': warning,
  'circlewide-fabulous': thumbUpWide,
  code: qrcode,
  collage: group,
  collect: star,
  collected: starFill,
  Collection: bookmark,
  comments: comment,
  commission: coin,
  coupons: coupon,
  date: calendar,
  del: bin,
  'drop-down': arrowsDown,
  edit,
  email: mail,
  enter: arrowRightCircle,
  eye,
  'eye-hidden': eyeClose,
  'fill-fabulous': thumbUpFill,
  'fillarrow-down': caretDownFilled,
  'fillarrow-left': caretLeftFilled,
  'fillarrow-right': caretRightFilled,
  'fillarrow-up': caretUpFilled,
  fillhot: fireFill,
  'fillprice-down': arrowDownCircleFill,
  fillstar: starFill,
  follow: heart,
  followed: heartFill,
  footmark: foot,
  funnel: filter,
  head: user,
  home,
  horn,
  ligntning: lightningFill,
  live,
  lock,
  log: truck,
  mall: shoppingBag,
  'mask-close': closeCircleFill,
  'mask-log': drawOnDisc(truck),
  'mask-minus': minusCircleFill,
  'mask-plus': addCircleFill,
  minus: minimize,
  more,
  'more-horizontal': more,
  nav: navigation,
  order: bill,
  'order-after': refundCny,
  'order-comment': review,
  'order-delivery': truck,
  'order-goods': parcel,
  'order-pay': openWallet,
  package: box,
  pay: currencyCny,
  PC: computer,
  phone: cellphone,
  photograph: camera,
  'price-down': trendingDown,
  procurement: briefcase,
  'pull-up': arrowsUp,
  purse: wallet,
  query: question,
  refresh,
  register: userAdd,
  report,
  retail: sitemap,
  rider: ebike,
  'security-code': safeLock,
  send,
  service,
  setup: settings,
  share: shareForward,
  shop: storefront,
  size: ruler,
  sketch: pencilRuler,
  'smile-cancel': sad,
  store,
  tellphone: phone,
  time,
  top: arrowToUp,
  'volume-off': volumeOff,
  who: userQuestion,
}
