import { paged, services } from '../service'
import { goodsOf, luckyNumber, runningCampaigns } from '../world'
import { goodsFields } from './collage'

const trialKinds = [
  { subType: 2501, subTypeName: '免费试用' },
  { subType: 2502, subTypeName: '低价试用' },
]

export default services({
  'GET /hermes-web/frontapi/trial/type/list': () => trialKinds,
  'GET /hermes-web/frontapi/trial/mp/list': ({ query }) =>
    paged(
      runningCampaigns(2500)
        .filter(({ subType }) => subType === Number(query.subType ?? 2501))
        .map((campaign) => ({
          ...goodsFields(campaign),
          trialPrice: campaign.price,
          productSalePrice: goodsOf(campaign.productId)!.product.skus[0].price,
          storeSold: campaign.joined,
        })),
      query,
    ),
  'GET /hermes-web/frontapi/trial/lottery/list': () =>
    runningCampaigns(2500).map((campaign, place) => ({
      userMobile: `13${place % 10}****${luckyNumber(1000, 9999, 'winner', campaign.id)}`,
      mpName: goodsFields(campaign).mpName,
    })),
})
