import type { DeliveryDay, DeliveryMode, DeliveryOption, PickupAddress } from '@/api/checkout'
import {
  fullAddressOf,
  toCents,
  day,
  distanceInKm,
  hour,
  minute,
  now,
  placesAround,
  regionByCode,
  startOfDay,
  timeText,
  toYuan,
  type Address,
  type Checkout,
  type Station,
  type Store,
  type StoreChoice,
} from '../../world'

const expressFee = 800
const nextDayFee = 1200
export const freeShippingMinimum = 9900
/** Additional delivery fee in yuan for each km beyond the store's usual range. */
const feePerExtraKm = 2

export const deliveryMethodCodes = { express: '10', byStore: '23', inStore: '24', atPoint: '25' } as const

const dateTextOf = (time: number) => timeText(time).slice(0, 10)

/** Returns the next three days on which nearby stores deliver goods or hand them out, with times of two hours each. */
function nextDeliveryDays(): DeliveryDay[] {
  const earliest = now() + hour
  const deliveryDayAt = (start: number): DeliveryDay => ({
    estimateDate: dateTextOf(start),
    estimateDateStr: dateTextOf(start).slice(5),
    estimateTimeList: [8, 10, 12, 14, 16, 18, 20]
      .filter((from) => start + from * hour >= earliest)
      .map((from) => ({
        beginTime: `${String(from).padStart(2, '0')}:00`,
        endTime: `${from + 2}:00`,
      })),
  })
  return [0, 1, 2, 3]
    .map((index) => deliveryDayAt(startOfDay() + index * day))
    .filter(({ estimateTimeList }) => estimateTimeList?.length)
    .slice(0, 3)
}

const distanceText = (km: number) => (km < 1 ? `${Math.floor(km * 1000)}m` : `${km.toFixed(1)}km`)

/** Returns a pickup station's address, as the app shows it for neighbours' purchases. */
export const pickupAddressOfStation = (station: Station): PickupAddress => ({
  id: station.id,
  lng: station.longitude,
  lat: station.latitude,
  detailAddress: station.name,
  fullAddress: fullAddressOf(station),
  commanderUserMobile: station.mobile,
})

export const pickupAddressOfStore = (store: Store): PickupAddress => ({
  id: store.id,
  lng: store.longitude,
  lat: store.latitude,
  detailAddress: store.name,
  fullAddress: fullAddressOf(store),
  commanderUserMobile: '021-60001234',
})

const pickupPointsByPosition = new Map<string, PickupAddress[]>()

/** Returns the pickup points for parcels near an address, the nearest first. They are supermarkets. */
function pickupPointsNear({ latitude, longitude, regionCode }: Partial<Address> = {}): PickupAddress[] {
  const position = latitude && longitude ? ([latitude, longitude] as const) : regionByCode(regionCode)?.points[0]
  if (!position) return []
  if (!pickupPointsByPosition.has(String(position))) {
    const [latitude, longitude] = position
    const markets = placesAround(latitude, longitude, 2).filter(({ kind }) => kind === '超市')
    const points = markets.slice(0, 6).map((market) => ({
      id: market.id,
      lng: market.longitude,
      lat: market.latitude,
      detailAddress: `${market.title}自提点`,
      fullAddress: market.address,
      commanderUserMobile: '021-60001234',
      distanceStr: distanceText(distanceInKm({ latitude, longitude }, market)),
    }))
    pickupPointsByPosition.set(String(position), points)
  }
  return pickupPointsByPosition.get(String(position))!
}

export interface Delivery {
  options: DeliveryOption[]
  mode: DeliveryMode
  /** Delivery fee in cents. */
  freight: number
  /** Amount in cents by which the goods fall short of the store's minimum for a delivery. */
  missing?: number
}

/** Returns the delivery options of one store. `amount` is the price of its goods in cents. */
export function deliveryOptions(
  store: Store,
  amount: number,
  address: Address | undefined,
  point: Checkout['point'],
  isOnlyStore: boolean,
) {
  if (store.delivery) {
    const { fee, range, minAmount, minutes } = store.delivery
    const beyond = point ? Math.max(0, Math.ceil(distanceInKm(store, point) - range)) : 0
    const byStore = {
      code: deliveryMethodCodes.byStore,
      name: `门店配送，最快${minutes}分钟`,
      freight: fee + beyond * feePerExtraKm,
      estimateDateTimeList: nextDeliveryDays(),
    }
    const inStore = {
      code: deliveryMethodCodes.inStore,
      name: '到店自提',
      freight: 0,
      estimateDateTimeList: nextDeliveryDays(),
    }
    return [...(toYuan(amount) >= minAmount ? [byStore] : []), ...(isOnlyStore ? [inStore] : [])]
  }
  const points = pickupPointsNear(address)
  const options: DeliveryOption[] = [
    {
      code: deliveryMethodCodes.express,
      name: '普通快递',
      freight: amount >= freeShippingMinimum ? 0 : toYuan(expressFee),
    },
    { code: deliveryMethodCodes.express, subCode: 1, name: '普通快递', subName: '次日达', freight: toYuan(nextDayFee) },
  ]
  if (points.length)
    options.push({
      code: deliveryMethodCodes.atPoint,
      name: '自提点自提',
      freight: 0,
      pickupAddressList: points,
    })
  return options
}

export const deliveryKeyOf = ({ code, subCode }: { code?: unknown; subCode?: unknown }) =>
  `${String(code ?? '')}-${Number(subCode ?? 0)}`

const arrivalDateText = (sentAt: number, days: number) => {
  const [, month, date] = dateTextOf(sentAt + days * day).split('-')
  return `${Number(month)}月${Number(date)}日送达`
}

/**
 * Whether an appointment is still possible. Times up to 10 minutes ago are accepted, since the member may have chosen
 * "now" and needed a while to submit the order.
 */
export const isAppointmentPossible = ({ date, from }: Checkout['times'][number]) =>
  Date.parse(`${date}T${from}:00+08:00`) > now() - 10 * minute

/**
 * Returns the chosen delivery if the store still offers it. Otherwise returns the first option, but a pickup in the
 * store only if there is no other option.
 */
export function chosenDeliveryOf(
  options: DeliveryOption[],
  choice: StoreChoice,
  mobile: string,
  sentAt = now(),
): Delivery {
  const chosenOption =
    options.find((option) => deliveryKeyOf(option) === choice.delivery) ??
    options.find(({ code }) => code !== deliveryMethodCodes.inStore) ??
    options[0]
  const { code, subCode, name, subName, freight, estimateDateTimeList, pickupAddressList } = chosenOption
  const pickupMobile = choice.pickupMobile ?? mobile
  const mode: DeliveryMode = { code, subCode, name: subName ?? name, freight }
  if (code === deliveryMethodCodes.express) mode.name += ` ${arrivalDateText(sentAt, subCode ? 1 : 3)}`
  if (pickupAddressList) {
    mode.pickupAddress = pickupAddressList.find(({ id }) => id === choice.pointId)
    mode.pickupAddressId = mode.pickupAddress?.id
  }
  if (estimateDateTimeList) {
    const chosenDay = estimateDateTimeList.find(({ estimateDate }) => estimateDate === choice.date)
    const chosen = chosenDay?.estimateTimeList?.find(({ beginTime }) => beginTime === choice.from)
    // For a pickup in the store, the member must choose a time. For a delivery by the store, the earliest time is the
    // default.
    const isDeliveredByStore = code === deliveryMethodCodes.byStore
    const slot = chosen ?? (isDeliveredByStore ? estimateDateTimeList[0].estimateTimeList?.[0] : undefined)
    mode.estimateDate = (chosen ? chosenDay : slot && estimateDateTimeList[0])?.estimateDate ?? null
    mode.estimateStartTime = slot?.beginTime ?? null
    mode.estimateEndTime = slot?.endTime ?? null
  }
  if (code === deliveryMethodCodes.inStore) mode.pickupMobile = pickupMobile
  return {
    options: options.map((option) =>
      option.code === deliveryMethodCodes.inStore ? { ...option, pickupMobile } : option,
    ),
    mode,
    freight: toCents(freight),
  }
}
