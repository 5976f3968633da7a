/** What shoppers add to a text of theirs, be it a review, a post or why they return something, by an mOUpload. */
export const picturesAndFilm = {
  uploadText: '添加图片',
  uploadVideoText: '添加视频',
  maxCount: 9,
  maxVideoSize: 50 * 2 ** 20,
  showProgress: false,
  showDeleteToast: false,
}
