import type { CmsLink, CmsModule } from '@/api/cms'
import { linkTypes } from '@/api/codes/page'
import type { Id } from '@/api/types'
import { cmsLinkJump } from '@/router/cms-link'
import { useAppStore } from '@/store/modules/app'

/**
 * Reports a tap on an entry of a block to the statistics. Blocks outside of retailer-made pages have no `module`, and
 * report nothing.
 */
export function trackBlockTap(event: MouseEvent, module: CmsModule | undefined, contentId: Id = ''): void {
  if (!module?.id) return
  void useAppStore().userBehaviorTrack({
    page_id: module.pageId,
    x: event.clientX,
    y: event.clientY,
    module_type: '',
    module_id: module.id,
    module_content_id: contentId,
  })
}

/** Returns the text that screen readers read for a picture with this link. */
export function linkLabelOf(link?: CmsLink | null, fallback = '查看详情'): string {
  const isNamed = link?.type === linkTypes.keyword || link?.type === linkTypes.namedPage
  return (isNamed && link.data) || fallback
}

/** Handles a tap on an entry of a block: reports the tap and opens the link, if there is one. */
export function openBlockLink(
  event: MouseEvent,
  link: CmsLink | null | undefined,
  module?: CmsModule,
  contentId?: Id,
): void {
  trackBlockTap(event, module, contentId)
  cmsLinkJump(link ?? undefined)
}
