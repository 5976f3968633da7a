/** What a `CmsLink` leads to, and where it says which. */
export const linkTypes = {
  /** A web page, or "/pages/activity/…" for a game: `data`. */
  address: 1,
  /** `ref[0].mpId`. */
  product: 2,
  /** A search for `data`. */
  keyword: 3,
  /** A page of the app by its label, which stands in `src/router/cms-named-pages.ts`: `data`. */
  namedPage: 4,
  /** `ref[0].id`. */
  category: 5,
  /** A page that the retailer lays out: `ref[0]` with its `id`, and as `type` its `CmsPageType`. */
  content: 6,
} as const
