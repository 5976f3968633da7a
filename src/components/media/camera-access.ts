import { showAppDialog, showToast } from '@/kit/feedback'
import { requestPermission } from '@/kit/permissions'
import { systemInfo } from '@/kit/system'
import { getAppSet } from '@/utils/device'

const showMessage = (title: string) => showToast({ title })

/**
 * Returns whether the shopper can pick or take pictures and videos now. If an Android phone hasn't permitted the camera
 * yet, asks for the permission and returns false. The shopper then has to tap again, since a file chooser opens only
 * right after a tap.
 */
export async function checkOrRequestCameraAccess(
  reason = '该应用需要您的相机及相册，以便您拍摄上传用户信息',
): Promise<boolean> {
  if (systemInfo.platform !== 'android') return true
  const { cameraAuthorized } = await getAppSet(2)
  if (cameraAuthorized === 'authorized') return true
  void requestCameraAccess(reason)
  return false
}

async function requestCameraAccess(content: string) {
  if (!(await showAppDialog({ title: '提示', content }))) return
  const camera = await requestPermission('camera')
  if (camera === 'blocked') return showMessage('请在设置中打开手机相机相册功能')
  if (camera === 'refused') return showMessage('请在设置中打开手机相机功能')
  if ((await requestPermission('album')) !== 'granted') showMessage('请在设置中打开相册存储功能')
}
