/*
 * Serves agreement texts by type number. The list skips types without a text, while the request
 * for a single text refuses them.
 */
import { listOf, refuse, services } from '../service'
import { terms } from '../world'

export default services({
  'GET /membra-web/frontapi/common/entryTerms/list': ({ query }) =>
    listOf(query.entryTypes).flatMap((type) => terms[Number(type)] ?? []),
  'GET /membra-web/frontapi/common/entryTerms/get': ({ query }) => {
    const found = terms[Number(query.entryType)]
    if (!found) throw refuse('协议内容不存在')
    return found
  },
})
