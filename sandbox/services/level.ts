import type { MemberLevel } from '@/api/level'
import { needsLogin, services } from '../service'
import { balanceOf, levelOf, levels } from '../world'

export default services({
  'GET /crm-web/frontapi/myvipcenter/level/list': needsLogin(({ member }): MemberLevel[] =>
    levels.map(({ id, name, icon, from, rank }) => ({
      id,
      current: levelOf(member).id === id,
      levelName: name,
      iconUrl: icon,
      userValue: balanceOf(member.id, 'growth'),
      growthValue: from,
      nextGrowthValue: levels[rank + 1]?.from,
    })),
  ),
})
