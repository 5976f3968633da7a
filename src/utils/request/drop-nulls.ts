/**
 * Some services write what there is none of as null, others leave it out. In the text of an answer both become the
 * latter: then the pages' defaults count. An empty `code` stays: it means success.
 */
export const dropNulls = (json: string): string =>
  json
    .replace(/,\s*"(?!code")\w+"\s*:\s*null(?=\s*[,}])/g, '')
    .replace(/{\s*"(?!code")\w+"\s*:\s*null\s*(?:,|(?=}))/g, '{')
