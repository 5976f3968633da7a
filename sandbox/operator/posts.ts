import { memberName, postRemarks, posts, dropRows } from '../world'
import type { Section } from './section'

/** Posts that nobody but their author sees yet. */
export const communityPosts: Section = {
  title: '待审核帖子',
  rows: () =>
    posts
      .filter(({ auditStatus }) => auditStatus === 1)
      .map((post) => ({
        id: post.id,
        cells: { 作者: memberName(post.memberId), 标题: post.title, 内容: post.content },
        actions: {
          通过: () => Object.assign(post, { auditStatus: 2 }),
          不通过: () => Object.assign(post, { auditStatus: 3 }),
        },
      })),
}

/** Comments with listed words. */
export const communityComments: Section = {
  title: '待审核帖子评论',
  rows: () =>
    postRemarks
      .filter(({ isHeld }) => isHeld)
      .map((remark) => ({
        id: remark.id,
        cells: { 作者: memberName(remark.memberId), 内容: remark.content },
        actions: {
          发布: () => Object.assign(remark, { isHeld: false }),
          删除: () => dropRows(postRemarks, ({ id }) => id === remark.id),
        },
      })),
}
