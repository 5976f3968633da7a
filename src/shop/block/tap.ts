import type { CmsLink, CmsModule } from '@/api/cms'
import type { Id } from '@/api/types'
import { cmsLinkJump } from '@/router/cms-link'
import { useAppStore } from '@/store/modules/app'

/** Reports a tap on an entry of a block. A block that was drawn without its module reports nothing. */
export function recordBlockTap(event: MouseEvent, module: CmsModule | undefined, contentId: Id = ''): void {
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

/** What a tap on an entry with a link does. Without a link nothing opens. */
export function openBlockLink(
  event: MouseEvent,
  link: CmsLink | null | undefined,
  module?: CmsModule,
  contentId?: Id,
): void {
  recordBlockTap(event, module, contentId)
  cmsLinkJump(link ?? undefined)
}
