import { needsLogin, services, type Call } from '../service'
import { saveDataUrl, savePrivately, saveUpload } from '../uploads'

const handlePrivateUpload = needsLogin(({ body, member }) => savePrivately(body.file, member.id))
const upload = (call: Call) => (Number(call.body.isPrivate) ? handlePrivateUpload(call) : saveUpload(call.body.file))

export default services({
  'POST /api/frontapi/common/file/add': upload,
  'POST /social-web/frontapi/common/file/add': upload,
  'POST /api/frontapi/common/file/string/add': ({ body }) => saveDataUrl(body.file),
})
