import { reactive } from 'vue'
import * as addressApi from '@/api/address'
import type { Area, Id } from '@/api/types'
import { useRoute, type PageParams } from '@/kit/pages'
import { useLocationStore } from '@/store/modules/location'
import { confirm } from '@/store/modules/modal'
import { latestPlaceChoice, numberPlaceChoice } from '@/store/shop'
import { areaName } from '@/utils/area-name'
import { events } from '@/utils/events'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { mobile as isMobile } from '@/utils/validators'
import { withDistrict } from '@/utils/with-district'
import { areasOf, regionFieldsOf } from './areas'
import { deleteAddress, isShoppingPlace } from './use-address-list'
import { useReturnResult } from '@/hooks/use-page-result'
import { useRecordForm } from '@/hooks/use-record-form'

const rules = {
  userName: { required: true, message: '请输入收货人姓名' },
  mobile: [
    { required: true, message: '请输入手机号' },
    { validator: (_: unknown, mobile: string) => isMobile(mobile), message: '手机号码不正确' },
  ],
  selectCity: { required: true, message: '请选择地区' },
  detailAddress: { required: true, message: '请填写详细地址' },
}

const emptyForm = () => ({
  userName: '',
  sex: 0,
  mobile: '',
  selectCity: [] as Area[],
  detailAddress: '',
  addressLabel: '',
  isDefault: false,
  latitude: null as number | null,
  longitude: null as number | null,
})

/**
 * Form for a delivery address, or for a person who picks up goods. The service stores both as the same kind of record.
 * After saving, the app shows prices and stock for the address in three cases:
 * - the delivery address has become the default address;
 * - the page was opened with the parameter `save`, which the checkout sets if it needs a new address;
 * - the app showed prices and stock for this address before.
 */
export function useAddressForm({ type }: { type?: addressApi.UserAddress['type'] } = {}) {
  const form = reactive(emptyForm())
  let wasDefault = false

  /** Returns a new address to the page that opened this form, which then selects it. */
  const returnAddress = useReturnResult('selectAddress')

  const { id, save } = useRoute<PageParams['MyAddressSet']>().value
  const record = useRecordForm(
    form,
    addressApi.getMemberDetail,
    (address) => {
      const formFields = { selectCity: areasOf(withDistrict(address)), isDefault: !!address.isDefault }
      Object.assign(form, emptyForm(), address, formFields)
      wasDefault = formFields.isDefault
    },
    {
      name: ['address', type, id].join(' '),
      together: ['selectCity', 'detailAddress', 'latitude', 'longitude'],
    },
  )
  const { saveAndLeave, deleteAndLeave } = record

  let savedId: Id | undefined = id
  const submit = () =>
    saveAndLeave(async () => {
      const ut = minCache.get('ut')
      const placeChoice = numberPlaceChoice()
      const regions = regionFieldsOf(form.selectCity)
      const address = {
        ...form,
        ...regions,
        isDefault: form.isDefault ? 1 : 0,
        ...(type && { type }),
      }
      const changed = savedId && { ...address, id: savedId }
      const request = changed ? addressApi.addressUpdate(changed) : addressApi.addressAdd(address)
      events.emit('saving', { kind: 'address', record: changed || address, saved: request })
      const { data } = await request
      if (changed) events.emit('addressChanged', changed)
      else savedId = data
      if (!savedId || minCache.get('ut') !== ut) return
      const { provinceName, cityName, regionName } = regions
      const saved = formHasValue({ ...address, id: savedId, address: areaName([provinceName, cityName, regionName]) })
      const isNewDefault = form.isDefault && !wasDefault && !type
      const { shopAt } = useLocationStore()
      if (isShoppingPlace(savedId)) void shopAt(saved, latestPlaceChoice)
      else if (save || isNewDefault) void shopAt(saved, placeChoice)
      if (!id && !save) return () => returnAddress(saved)
    })

  async function confirmAndDelete() {
    const content = type ? '确定删除该提货人吗？' : '确定删除地址吗？'
    if (await confirm({ content })) await deleteAndLeave(() => deleteAddress(id!))
  }

  return { ...record, form, rules, submit, confirmAndDelete }
}
