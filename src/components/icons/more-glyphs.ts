/*
 * Gathers icons as Vue components in one map, `moreGlyphs`, and exports `moreLabels` again, so
 * that a single import brings both. Without `?raw`, an icon import gives a component that can be
 * rendered directly. Some entries are composed from such components: `inRing` and `onDisc` take an
 * imported icon, while `disabledRing` and `checkedDisc` are small components with a render
 * function of their own. The map and the composed entries are created once, when the module loads;
 * the elements of the two local components are created anew at each render.
 */
import { h, markRaw, type Component } from 'vue'
import addCircle from '~icons/mingcute/add-circle-line'
import addCircleFill from '~icons/mingcute/add-circle-fill'
import alarm from '~icons/mingcute/alarm-1-line'
import arrowDownCircleFill from '~icons/mingcute/arrow-down-circle-fill'
import arrowRightCircle from '~icons/mingcute/arrow-right-circle-line'
import arrowToUp from '~icons/mingcute/arrow-to-up-line'
import arrowsDown from '~icons/mingcute/arrows-down-line'
import arrowsUp from '~icons/mingcute/arrows-up-line'
import bill from '~icons/mingcute/bill-line'
import bin from '~icons/mingcute/delete-2-line'
import bookmark from '~icons/mingcute/bookmark-line'
import box from '~icons/mingcute/box-line'
import briefcase from '~icons/mingcute/briefcase-line'
import calendar from '~icons/mingcute/calendar-2-line'
import camera from '~icons/mingcute/camera-2-line'
import caretDownFilled from '~icons/tabler/caret-down-filled'
import caretLeftFilled from '~icons/tabler/caret-left-filled'
import caretRightFilled from '~icons/tabler/caret-right-filled'
import caretUpFilled from '~icons/tabler/caret-up-filled'
import cart from '~icons/mingcute/shopping-cart-1-line'
import cellphone from '~icons/mingcute/cellphone-2-line'
import check from '~icons/mingcute/check-line'
import checkCircle from '~icons/mingcute/check-circle-line'
import checkCircleFill from '~icons/mingcute/check-circle-fill'
import classify from '~icons/mingcute/classify-2-line'
import closeCircle from '~icons/mingcute/close-circle-line'
import closeCircleFill from '~icons/mingcute/close-circle-fill'
import coin from '~icons/mingcute/coin-2-line'
import comment from '~icons/mingcute/comment-line'
import computer from '~icons/mingcute/computer-line'
import contacts from '~icons/mingcute/contacts-3-line'
import coupon from '~icons/mingcute/coupon-line'
import currencyCny from '~icons/mingcute/currency-cny-line'
import ebike from '~icons/mingcute/ebike-line'
import edit from '~icons/mingcute/edit-3-line'
import eye from '~icons/mingcute/eye-2-line'
import eyeClose from '~icons/mingcute/eye-close-line'
import filter from '~icons/mingcute/filter-line'
import fireFill from '~icons/mingcute/fire-fill'
import foot from '~icons/mingcute/foot-line'
import group from '~icons/mingcute/group-line'
import happy from '~icons/mingcute/happy-line'
import heart from '~icons/mingcute/heart-line'
import heartFill from '~icons/mingcute/heart-fill'
import home from '~icons/mingcute/home-4-line'
import horn from '~icons/mingcute/horn-2-line'
import left from '~icons/mingcute/left-line'
import lightningFill from '~icons/mingcute/lightning-fill'
import listCheck from '~icons/mingcute/list-check-3-line'
import live from '~icons/mingcute/live-line'
import lock from '~icons/mingcute/lock-line'
import mail from '~icons/mingcute/mail-line'
import minimize from '~icons/mingcute/minimize-line'
import minusCircle from '~icons/mingcute/minus-circle-line'
import minusCircleFill from '~icons/mingcute/minus-circle-fill'
import more from '~icons/mingcute/more-1-line'
import navigation from '~icons/mingcute/navigation-line'
import notification from '~icons/mingcute/notification-line'
import openWallet from '~icons/mingcute/wallet-4-line'
import parcel from '~icons/mingcute/package-2-line'
import pencilRuler from '~icons/mingcute/pencil-ruler-line'
import phone from '~icons/mingcute/phone-line'
import qrcode from '~icons/mingcute/qrcode-line'
import question from '~icons/mingcute/question-line'
import refresh from '~icons/mingcute/refresh-2-line'
import refundCny from '~icons/mingcute/refund-cny-line'
import report from '~icons/mingcute/report-line'
import review from '~icons/mingcute/comment-2-line'
import round from '~icons/mingcute/round-line'
import ruler from '~icons/mingcute/ruler-line'
import sad from '~icons/mingcute/sad-line'
import safeLock from '~icons/mingcute/safe-lock-line'
import scissors from '~icons/mingcute/scissors-line'
import service from '~icons/mingcute/service-line'
import send from '~icons/mingcute/send-plane-fill'
import settings from '~icons/mingcute/settings-3-line'
import shareForward from '~icons/mingcute/share-forward-line'
import shoppingBag from '~icons/mingcute/shopping-bag-1-line'
import shoppingCartPlus from '~icons/tabler/shopping-cart-plus'
import sitemap from '~icons/mingcute/sitemap-line'
import star from '~icons/mingcute/star-line'
import starFill from '~icons/mingcute/star-fill'
import store from '~icons/mingcute/store-line'
import storefront from '~icons/mingcute/store-2-line'
import thumbUp from '~icons/mingcute/thumb-up-2-line'
import thumbUpFill from '~icons/mingcute/thumb-up-2-fill'
import thumbUpWide from '~icons/mingcute/thumb-up-line'
import time from '~icons/mingcute/time-line'
import trendingDown from '~icons/mingcute/trending-down-line'
import truck from '~icons/mingcute/truck-line'
import up from '~icons/mingcute/up-line'
import user from '~icons/mingcute/user-3-line'
import userAdd from '~icons/mingcute/user-add-2-line'
import userQuestion from '~icons/mingcute/user-question-line'
import userX from '~icons/mingcute/user-x-line'
import volumeOff from '~icons/mingcute/volume-off-line'
import wallet from '~icons/mingcute/wallet-line'
import warning from '~icons/mingcute/warning-line'
import { inRing, nested, onDisc } from './shapes'

export { moreLabels } from './more-labels'

/**
 * A component without state or props. `h` is called inside `render`, because a Vue element object
 * must not be used in several places at once, and the same icon can appear many times on a page.
 * The `svg` sets no size or `viewBox` itself; attributes given to the component fall through to
 * it, since it is the only root. The numbers suit a 24-unit square: a radius of 9 with an outline
 * of 2 reaches from 8 to 10, so the ring spans 2 to 22 on both axes.
 */
const disabledRing = {
  render: () =>
    h('svg', [
      h('circle', {
        cx: 12,
        cy: 12,
        r: 9,
        fill: 'currentColor',
        'fill-opacity': 0.3,
        stroke: 'currentColor',
        'stroke-width': 2,
      }),
    ]),
}

/** The tick is cut out of the disc; it stays white at night. */
const checkedDisc = {
  // The order of the children matters, since SVG paints later shapes on top: the white circle has
  // to come first, so that it shows only through the hole of the filled icon. Its radius of 8
  // around 12 spans 4 to 20; a circle larger than the icon’s own disc would show as a white rim.
  // The nested icon gets the full 24 by 24 units, which puts its centre on that of the circle.
  // White is a fixed colour here, so it doesn’t follow the text colour as `currentColor` would.
  render: () =>
    h('svg', [h('circle', { cx: 12, cy: 12, r: 8, fill: '#fff' }), nested(checkCircleFill, { width: 24, height: 24 })]),
}

/**
 * `markRaw` keeps Vue from wrapping the map in a reactive proxy, even if it is put into reactive
 * state. The components read from it stay plain objects, too; Vue warns about a component that was
 * made reactive, since this costs time for nothing. Several names can share one component, as
 * `log` and `order-delivery` share `truck`, so a new import for one of them leaves the other as it
 * is, while a change to the import line alters both. A name that isn’t listed gives `undefined`,
 * although the type promises a component, so a caller has to expect that.
 */
export const moreGlyphs: Record<string, Component> = markRaw({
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
  'circle-cart': inRing(cart),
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
  'mask-log': onDisc(truck),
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
})
