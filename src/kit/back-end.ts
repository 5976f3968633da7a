/**
 * Address of the retailer's services, with a slash at its end. Phone builds need `VITE_API_BASE_URL`, since the page's
 * own address there points to the phone itself.
 */
export const backEndUrl: string = (import.meta.env.VITE_API_BASE_URL || location.origin).replace(/\/*$/, '/')
