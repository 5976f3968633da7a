// Finds the place of the shopper. The cache has two places. `position` is where the phone is or, as long as that isn't
// known, a default place or one that the shopper has chosen. `location` is where the shopper shops, such as the
// district of a saved address. Prices and stock are those of `location`.
import { defineStore } from 'pinia'
import { getAddressName, getLocation, mapStatuses, withCoordinates, type MapQuery } from '@/api/map'
import { mapPlaceToRegion } from '@/api/region'
import type { PositionInfo } from '@/api/types'
import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { locationServiceOff } from '@/kit/locate'
import { router } from '@/kit/pages'
import { areaName } from '@/utils/area-name'
import { logUnlessRefused } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { openSetting } from '../open-setting'
import { toPlace } from '../place'
import { numberPlaceChoice, setMapInfo } from '../shop'
import { showModal } from './modal'

interface LocateOptions {
  /**
   * Whether the caller needs a place. If neither the phone nor the cache provides one, the shopper has to choose a
   * city.
   */
  isO2O?: boolean
  /** Whether the phone's position is only returned. Otherwise, it becomes the place in which the shopper shops. */
  keepsPlace?: boolean
}

const cachedPosition = () => minCache.get('position')

/**
 * Result of the dialog that offers the phone's settings, while this dialog is open. The home page and another page may
 * look for the position at the same time, but the shopper is asked only once.
 */
let question: ReturnType<typeof openSetting> | undefined
const offerPhoneSettings = () =>
  (question ??= openSetting({
    title: '定位服务未开启',
    content: '请进入系统设置中开启定位开关，并允许应用使用定位服务',
    confirmText: '立即开启',
    showCancel: true,
  }).finally(() => (question = undefined)))

export const useLocationStore = defineStore('location', {
  state: () => ({
    /** Whether the phone's position was found since the app has started, or another place was set in its stead. */
    isSetPosition: false,
  }),
  actions: {
    setPosition(isSet: boolean) {
      this.isSetPosition = isSet
    },

    /**
     * Finds the phone's position, and makes it the place in which the shopper shops. Rejects if the map service fails,
     * or if our list of regions lacks that place. In these cases, the result isn't the new position:
     * - The phone doesn't provide its position: false. If the caller needs a place (`isO2O`): the last known position,
     *   if there is one.
     * - The map has no address for the position: the last known position, or `undefined` with `keepsPlace`.
     * - The shopper has chosen another place meanwhile: `undefined`.
     */
    async getLocation(options: LocateOptions = {}): Promise<PositionInfo | false | undefined> {
      const before = minCache.get('location')
      showLoading('定位中...', true)
      const [error, point] = await getLocation()
      hideLoading()
      if (point) {
        const position = await this.setPositionInfo(point)
        if (options.keepsPlace) return position
        if (!position) return cachedPosition()
        const place = minCache.get('location')
        const hasChosen = place !== before && place !== cachedPosition()
        minCache.set('position', position)
        if (hasChosen) return
        setMapInfo(position)
        this.setPosition(true)
        return position
      }

      minCache.set('isLocation', '99')
      if (options.isO2O && cachedPosition()?.longitude) return cachedPosition()
      if (error?.errCode === locationServiceOff) {
        showModal({
          title: '定位服务未开启',
          content: '系统检测到您的手机系统未开启定位，请手动选择定位。',
          confirm: () => this.goOnWithoutPhonePosition(options),
        })
        return false
      }
      return this.askForPermission(options)
    },

    async askForPermission(options: LocateOptions): Promise<PositionInfo | false | undefined> {
      try {
        const { authSetting } = await offerPhoneSettings()
        if (authSetting['scope.userLocation']) return this.getLocation(options)
        showToast({ title: '暂时无法获取您的位置，请稍后再试', icon: 'none' })
      } catch {
        await this.goOnWithoutPhonePosition(options)
      }
      return false
    },

    async goOnWithoutPhonePosition({ isO2O, keepsPlace }: LocateOptions) {
      if (isO2O) return chooseCity()
      if (keepsPlace || !cachedPosition()) return
      try {
        const position = await this.setPositionInfo({})
        if (!position) return
        minCache.set('position', position)
        if (!minCache.get('location')?.longitude) setMapInfo(position)
        this.setPosition(true)
      } catch (error) {
        console.error('location', error) // the last known place stays
      }
    },

    /** Makes a chosen place, such as a saved address, the one in which the shopper shops. Works like `setMapInfo`. */
    async shopAt(address: PositionInfo, choice = numberPlaceChoice()) {
      const { provinceName, cityName, regionName } = address
      const place = { address: areaName([provinceName, cityName, regionName]), ...toPlace(address) }
      setMapInfo(place, choice)
      try {
        const whole = await withCoordinates(place)
        if (whole && minCache.get('location') === place) setMapInfo(whole, choice)
      } catch (error) {
        console.error('location', error) // prices and stock need only the region, not the coordinates
      }
    },

    /**
     * Adds the address and our region codes to a point on the map. Without coordinates, uses the last known position.
     * Rejects if not even the province is found, since nothing can be sold to such a place.
     */
    async setPositionInfo(point: MapQuery): Promise<PositionInfo | undefined> {
      const { result } = await getAddressName(point)
      if (!result) return
      const position: PositionInfo = {
        ...point,
        latitude: result.location.lat,
        longitude: result.location.lng,
        address: result.address,
        detailAddress: result.pois?.[0]?.title,
      }
      if (position.regionCode && cachedPosition()?.longitude) return position
      const names = result.address_component
      const [province, city, region] = await mapPlaceToRegion(names).catch(
        (error) => logUnlessRefused('regions of a place', error) ?? [],
      )
      if (!province) throw new Error('没有查到这里所属的地区，请稍后再试，或换一个地址')
      return {
        ...position,
        provinceCode: province.code,
        provinceName: province.name,
        cityCode: city?.code,
        cityName: city?.name ?? names.city,
        regionCode: region?.code,
        regionName: region?.name ?? names.district,
      }
    },

    /**
     * Returns the place of a city. The result is false if the map doesn't know the city. It is `undefined` if the map
     * service fails, or if our list of regions lacks the city.
     */
    async setCity(city: string): Promise<PositionInfo | false | undefined> {
      try {
        const { status, message = '', result } = await getAddressName({ city, region: '' }, 2)
        if (status === mapStatuses.foundNothing) {
          showToast({ title: message, icon: 'none' })
          return false
        }
        const { lat, lng } = result!.location
        return await this.setPositionInfo({ ...result, latitude: lat, longitude: lng })
      } catch (error) {
        showToast({ title: (error as Error).message, icon: 'none' })
      }
    },
  },
})

function chooseCity() {
  if (router.currentRoute.name === 'Example') return
  setTimeout(() => {
    const { name, query } = router.currentRoute
    void router.push({
      name: 'PositionChooseCity',
      params: { redirect: 'Position', location: 'position', selectedBack: name, ...query },
    })
  }, 1000)
}
