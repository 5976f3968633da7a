import type { FavoriteCount } from '@/api/favorite'
import { needsLogin, services } from '../service'
import { favorites, type Favorite } from '../world'

export default services({
  'GET /crm-web/frontapi/member/favorite/count/get': needsLogin(({ member }): FavoriteCount => {
    const count = (kind: Favorite['kind']) =>
      favorites.filter((favorite) => favorite.memberId === member.id && favorite.kind === kind).length
    return {
      articleCount: count('article'),
      footStepCount: count('footprint'),
      productCount: count('product'),
      storeCount: count('store'),
    }
  }),
})
