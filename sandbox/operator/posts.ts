/*
 * Lets the staff decide on community posts in review and on comments that are held back. Both
 * tables filter the shared lists at each call of `rows`. Approving or refusing a post changes its
 * status and keeps it in `posts`, while a deleted comment is removed from `postComments`.
 */
import { html } from 'hono/html'
import { attachmentTypes, postStatuses } from '@/api/codes/community'
import { memberName, postComments, posts, dropRows, type Post } from '../world'
import type { Section } from './section'

/**
 * A video without a cover image is shown as a word, since an `img` can't show the film itself.
 * Other attachments without `imageUrl` use their own `url` as the preview.
 */
const linkToAttachment = ({ url, type, imageUrl }: Post['attachments'][number]) =>
  html`<a href="${url}" target="_blank">
    ${type === attachmentTypes.video && !imageUrl ? '视频' : html`<img src="${imageUrl ?? url}" height="60" alt="" />`}
  </a> `

/** Posts that wait for approval. Only their authors see them until they are approved. */
export const postsToApproveSection: Section = {
  title: '待审核帖子',
  rows: () =>
    posts
      .filter(({ auditStatus }) => auditStatus === postStatuses.inReview)
      .map((post) => ({
        id: post.id,
        cells: {
          作者: memberName(post.memberId),
          标题: post.title,
          内容: post.content,
          图片: html`${post.attachments.map(linkToAttachment)}`,
        },
        actions: {
          通过: () => Object.assign(post, { auditStatus: postStatuses.approved }),
          不通过: () => Object.assign(post, { auditStatus: postStatuses.refused }),
        },
      })),
}

/** Comments that wait for approval, since they contain banned words. */
export const commentsToApproveSection: Section = {
  title: '待审核帖子评论',
  // Publishing only clears the `isHeld` flag, which takes the comment out of this table.
  rows: () =>
    postComments
      .filter(({ isHeld }) => isHeld)
      .map((comment) => ({
        id: comment.id,
        cells: { 作者: memberName(comment.memberId), 内容: comment.content },
        actions: {
          发布: () => Object.assign(comment, { isHeld: false }),
          删除: () => dropRows(postComments, ({ id }) => id === comment.id),
        },
      })),
}
