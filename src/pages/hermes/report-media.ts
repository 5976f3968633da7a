import type { TrialReport } from '@/api/trial'

/** The pictures of a report, which come as JSON text. */
export function picturesOf({ picUrls }: Pick<TrialReport, 'picUrls'>): string[] {
  try {
    const urls: unknown = JSON.parse(picUrls ?? '[]')
    return Array.isArray(urls) ? urls.map(String) : []
  } catch {
    return []
  }
}
