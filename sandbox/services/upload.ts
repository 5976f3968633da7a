import { services, type Call } from '../service'
import { saveDataUrl, saveUpload } from '../uploads'

const upload = ({ body }: Call) => saveUpload(body.file)

export default services({
  'POST /api/frontapi/common/file/add': upload,
  'POST /social-web/frontapi/common/file/add': upload,
  'POST /api/frontapi/common/file/string/add': ({ body }) => saveDataUrl(body.file),
})
