/** Where the retailer's services answer. On a phone the page's own address is the phone's. It ends with a slash. */
export const backEnd: string = (import.meta.env.VITE_API_BASE_URL || location.origin).replace(/\/*$/, '/')
