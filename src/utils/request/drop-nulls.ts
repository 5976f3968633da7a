/**
 * Some services write what there is none of as null, others leave it out. In the text of an answer both become the
 * latter: then the pages' defaults count. An empty `code` stays, which means success, and so does an empty `data`: a
 * number that is asked for alone is 0 then.
 */
export const dropNulls = (json: string): string =>
  json
    .replace(/,\s*"(?!(?:code|data)")\w+"\s*:\s*null(?=\s*[,}])/g, '')
    .replace(/{\s*"(?!(?:code|data)")\w+"\s*:\s*null\s*(?:,|(?=}))/g, '{')
