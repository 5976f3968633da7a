/**
 * Returns the cookies that carry the login, as one text. `ut` identifies the member, and `JSESSIONID` does so for the
 * trade service.
 */
export const loginCookieText = (read: (name: 'ut' | 'JSESSIONID') => unknown): string =>
  (['ut', 'JSESSIONID'] as const)
    .filter(read)
    .map((name) => `${name}=${read(name)}`)
    .join(';')
