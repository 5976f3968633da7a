/**
 * Settings of an `mOUpload` for pictures and videos that shoppers add to a text, such as a review, a post or the reason
 * for a return.
 */
export const pictureAndVideoUploadSettings = {
  uploadText: '添加图片',
  uploadVideoText: '添加视频',
  maxCount: 9,
  maxVideoSize: 50 * 2 ** 20,
  showProgress: false,
  showDeleteToast: false,
}
