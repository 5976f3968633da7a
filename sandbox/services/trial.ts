import type { TrialInfo } from '@/api/trial'
import { paged, services } from '../service'
import { campaignOf, goodsOf, luckyNumber, promotionOf, promotionUses, runningCampaigns, timeText } from '../world'
import { goodsFields } from './collage'

const trialKinds = [
  { subType: 2501, subTypeName: '免费试用' },
  { subType: 2502, subTypeName: '低价试用' },
]

export default services({
  'GET /hermes-web/frontapi/trial/hermes/get': ({ query }): TrialInfo | undefined => {
    const campaign = campaignOf(query.hermesId)
    const { product, sku = product?.skus[0] } = goodsOf(query.mpId) ?? {}
    const trial = product && promotionOf(product, query.hermesId)
    if (campaign?.type !== 2500 || trial?.id !== campaign.id || !sku) return undefined
    const applied = promotionUses.filter(({ promotionId }) => promotionId === trial.id).length
    return {
      storeLimit: trial.stock,
      applyNum: campaign.joined + applied,
      now: timeText(),
      endTime: timeText(trial.endTime),
    }
  },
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
