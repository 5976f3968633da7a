import { getRequestListener } from '@hono/node-server'
import { loadEnv, type Plugin, type ProxyOptions } from 'vite'
import { isServicePath, isSocket, servicePaths } from '../../sandbox/service-path.ts'

/**
 * Runs the sandbox inside Vite's development server. Changes of the sandbox take effect at once.
 * With `BACK_END_URL`, requests go to the retailer's services instead. Vite's server forwards them, since the services
 * refuse requests from a page on another host.
 */
export function sandboxInDev(): Plugin {
  let backEnd: string | undefined
  return {
    name: 'sandbox-in-dev',
    apply: (_, { command, mode }) => command === 'serve' && mode !== 'test',
    config(_, { mode }) {
      backEnd = loadEnv(mode, '.', 'BACK_END_').BACK_END_URL
      return backEnd ? { server: { proxy: { [servicePaths.source]: forwardTo(backEnd) } } } : undefined
    },
    configureServer(server) {
      const load = (file: string) => server.ssrLoadModule(`/sandbox/${file}`)
      server.httpServer?.on('listening', async () => (await load('https.ts')).acceptHttps(server.httpServer))
      const { printUrls } = server
      server.printUrls = () => {
        const { network = [] } = server.resolvedUrls ?? {}
        network.forEach((url, index) => (network[index] = url.replace('http:', 'https:')))
        printUrls()
      }
      if (backEnd) return
      // The sandbox finds its services by their file names. Vite can't know which modules depend on a file, so all are
      // loaded again.
      server.watcher.on('all', (_, file) => {
        if (/[\\/]sandbox[\\/](?!\.data)/.test(file)) server.environments.ssr.moduleGraph.invalidateAll()
      })
      const handleRequest = getRequestListener(async (request, env) => (await load('app.ts')).app.fetch(request, env), {
        overrideGlobalObjects: false,
      })
      server.middlewares.use((request, response, next) => {
        if (isServicePath(request.url ?? '')) handleRequest(request, response).catch(next)
        else next()
      })
      server.httpServer?.on('upgrade', async (request, socket, head) => {
        if (isSocket(request.url)) (await load('sockets.ts')).openSocket(request, socket, head)
      })
    },
  }
}

const forwardTo = (target: string): ProxyOptions => ({
  target,
  changeOrigin: true,
  headers: { origin: new URL(target).origin },
  cookieDomainRewrite: '',
  ws: true,
})
