/*
 * Stores uploaded files, either publicly or for one member.
 */
import { needsLogin, defineServices, type Call } from '../service'
import { saveDataUrl, savePrivateUpload, saveUpload } from '../uploads'

const handlePrivateUpload = needsLogin(({ body, member }) => savePrivateUpload(body.file, member.id))
/**
 * Only private files need a login, as they are saved under the member's ID. A missing `isPrivate`
 * or 0 means public.
 */
const handleUpload = (call: Call) =>
  Number(call.body.isPrivate) ? handlePrivateUpload(call) : saveUpload(call.body.file)

export default defineServices({
  'POST /api/frontapi/common/file/add': handleUpload,
  'POST /social-web/frontapi/common/file/add': handleUpload,
  'POST /api/frontapi/common/file/string/add': ({ body }) => saveDataUrl(body.file),
})
