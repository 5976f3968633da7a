/** Matches the paths that the sandbox serves. All other paths are files of the app. */
export const servicePaths =
  /^\/+(sandbox|sandbox-img|api|search|data-bus|app|privacy\.html|agreement\.html|[a-z-]+-(web\d?|api|service))([/?]|$)/
export const isServicePath = (path: string) => servicePaths.test(path)

export const isOrderSocket = (path = '') => /^\/+oms-api\/+socketServer([/?]|$)/.test(path)
export const isLiveSocket = (path = '') => /^\/+live-web\/+im([/?]|$)/.test(path)
export const isSocket = (path?: string) => isOrderSocket(path) || isLiveSocket(path)
