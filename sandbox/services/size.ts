import type { MemberSize } from '@/api/size'
import { sameId } from '@/utils/same-id'
import { needsLogin, paged, refuse, services, type Call } from '../service'
import { dropRows, measures, nextId, sizes, type Member, type Size } from '../world'

/** Returns a saved size as the app reads it, with the default marked in two fields. */
const shown = ({ isDefault, ...size }: Size): MemberSize => ({
  ...size,
  isDefault: isDefault ? 1 : 0,
  defaultFlag: isDefault,
})

const sizesOf = (member: Member) => sizes.filter(({ memberId }) => memberId === member.id)

function own(member: Member, id: unknown) {
  const size = sizesOf(member).find((size) => sameId(size.id, id))
  if (!size) throw refuse('尺码信息不存在')
  return size
}

function read(body: Call['body']) {
  const values = Object.fromEntries(measures.map((name) => [name, Number(body[name] ?? 0)]))
  const appellation = String(body.appellation ?? '').trim()
  if (!appellation || appellation.length > 8 || !values.height || !values.weight) throw refuse('基本信息请填写完整')
  if (Object.values(values).some((value) => !(value >= 0 && value <= 200))) throw refuse('尺码信息不正确')
  return {
    ...(values as Record<(typeof measures)[number], number>),
    appellation,
    sex: Number(body.sex) === 1 ? 1 : 0,
    isDefault: Number(body.isDefault) === 1,
  }
}

function keepOneDefault(member: Member, latest: Size) {
  if (latest.isDefault) for (const size of sizesOf(member)) size.isDefault = size === latest
}

export default services({
  'GET /crm-web/frontapi/mysize/size/list': needsLogin(({ member, query }) => paged(sizesOf(member).map(shown), query)),
  'GET /crm-web/frontapi/mysize/size/get': needsLogin(({ member, query }) => shown(own(member, query.id))),

  'POST /crm-web/frontapi/mysize/size/add': needsLogin(({ member, body }) => {
    const size = { id: nextId(sizes), memberId: member.id, ...read(body) }
    sizes.push(size)
    keepOneDefault(member, size)
    return size.id
  }),
  'POST /crm-web/frontapi/mysize/size/update': needsLogin(({ member, body }) => {
    const size = own(member, body.id)
    keepOneDefault(member, Object.assign(size, read({ ...size, ...body })))
  }),
  'POST /crm-web/frontapi/mysize/size/delete': needsLogin(({ member, body }) => {
    const size = own(member, body.id)
    dropRows(sizes, (row) => row === size)
  }),
})
