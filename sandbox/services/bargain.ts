import { paged, services } from '../service'
import { bargains, bargainStatus, campaignOf, runningCampaigns, timeText } from '../world'
import { goodsFields, isOfStatus } from './collage'

export default services({
  'GET /hermes-web/frontapi/bargain/mp/list': () =>
    runningCampaigns(2300).map((campaign) => ({ ...goodsFields(campaign), storeSold: campaign.joined })),
  'GET /hermes-web/frontapi/bargain/user/get': ({ query, member }) => {
    const own = bargains.filter(({ memberId }) => memberId === member?.id)
    const rows = own.filter((bargain) => isOfStatus(query, bargainStatus(bargain)))
    return paged(
      rows.map(({ id, campaignId, cut, expiresAt }) => ({
        ...goodsFields(campaignOf(campaignId)!),
        id,
        bargainedPrice: cut,
        endTime: timeText(expiresAt),
      })),
      query,
    )
  },
})
