import type { MemberInfo } from '@/api/common'
import { listOf, needsLogin, refuse, services } from '../service'
import { levelOf, terms } from '../world'

export default services({
  'POST /membra-web/member/queryMember': needsLogin(({ member }): { listObj: MemberInfo[] } => ({
    listObj: [{ memberLevelName: levelOf(member).name, makerFlagStr: '' }],
  })),
  'GET /membra-web/frontapi/common/entryTerms/list': ({ query }) =>
    listOf(query.entryTypes).flatMap((type) => terms[Number(type)] ?? []),
  'GET /membra-web/frontapi/common/entryTerms/get': ({ query }) => {
    const found = terms[Number(query.entryType)]
    if (!found) throw refuse('协议内容不存在')
    return found
  },
})
