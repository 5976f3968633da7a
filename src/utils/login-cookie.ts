/** What carries the login, as a cookie's text: the member's, and the one by which the trade service knows them. */
export const loginCookie = (read: (name: 'ut' | 'JSESSIONID') => unknown): string =>
  (['ut', 'JSESSIONID'] as const)
    .filter(read)
    .map((name) => `${name}=${read(name)}`)
    .join(';')
