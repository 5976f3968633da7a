/*
 * Lets logged-in members list, read, add, change and delete their body sizes, which are kept in
 * the shared `bodySizes` rows. Requests that name an id search only the member's own rows, so
 * another member's size is refused like an unknown one. Added and changed values pass through the
 * same checks before they are stored, and then the default mark is taken from the member's other
 * sizes if the stored one claims it.
 */
import type { MemberSize } from '@/api/size'
import { sameId } from '@/utils/same-id'
import { needsLogin, pageResponse, refuse, defineAlternatives, defineServices, type Call } from '../service'
import { dropRows, bodySizeFields, nextId, bodySizes, type Member, type BodySize } from '../world'

/** Returns a saved size as the app reads it, with the default marked in two fields. */
const bodySizeRow = ({ isDefault, ...size }: BodySize): MemberSize => ({
  ...size,
  isDefault: isDefault ? 1 : 0,
  defaultFlag: isDefault,
})

const bodySizesOf = (member: Member) => bodySizes.filter(({ memberId }) => memberId === member.id)

function ownBodySize(member: Member, id: unknown) {
  const size = bodySizesOf(member).find((size) => sameId(size.id, id))
  if (!size) throw refuse('尺码信息不存在')
  return size
}

function readBodySize(body: Call['body']) {
  const values = Object.fromEntries(bodySizeFields.map((name) => [name, Number(body[name] ?? 0)]))
  const appellation = String(body.appellation ?? '').trim()
  if (!appellation || appellation.length > 8 || !values.height || !values.weight) throw refuse('基本信息请填写完整')
  // The negated range also catches NaN, for which both comparisons are false. The limits 0 and 200
  // themselves pass.
  if (Object.values(values).some((value) => !(value >= 0 && value <= 200))) throw refuse('尺码信息不正确')
  return {
    ...(values as Record<(typeof bodySizeFields)[number], number>),
    appellation,
    sex: Number(body.sex) === 1 ? 1 : 0,
    isDefault: Number(body.isDefault) === 1,
  }
}

/**
 * Compares by identity, so `latest` must be the stored row and not a copy. If it isn't a default,
 * nothing changes, and a member may have no default at all.
 */
function keepOneDefault(member: Member, latest: BodySize) {
  if (latest.isDefault) for (const size of bodySizesOf(member)) size.isDefault = size === latest
}

export const alternatives = defineAlternatives({
  // A real service may leave out the `id`, which the request already contains.
  'GET /crm-web/frontapi/mysize/size/get': ({ data }) => void delete data.id,
})

export default defineServices({
  'GET /crm-web/frontapi/mysize/size/list': needsLogin(({ member, query }) =>
    pageResponse(bodySizesOf(member).map(bodySizeRow), query),
  ),
  'GET /crm-web/frontapi/mysize/size/get': needsLogin(({ member, query }) =>
    bodySizeRow(ownBodySize(member, query.id)),
  ),

  'POST /crm-web/frontapi/mysize/size/add': needsLogin(({ member, body }) => {
    const size = { id: nextId(bodySizes), memberId: member.id, ...readBodySize(body) }
    bodySizes.push(size)
    keepOneDefault(member, size)
    return size.id
  }),
  'POST /crm-web/frontapi/mysize/size/update': needsLogin(({ member, body }) => {
    const size = ownBodySize(member, body.id)
    // Stored fields fill the gaps of a partial request; a stored `isDefault` of true survives,
    // since Number(true) is 1. Refused input throws before the row is touched.
    keepOneDefault(member, Object.assign(size, readBodySize({ ...size, ...body })))
  }),
  'POST /crm-web/frontapi/mysize/size/delete': needsLogin(({ member, body }) => {
    const size = ownBodySize(member, body.id)
    dropRows(bodySizes, (row) => row === size)
  }),
})
