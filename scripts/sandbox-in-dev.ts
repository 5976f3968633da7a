import { getRequestListener } from '@hono/node-server'
import type { Plugin } from 'vite'
import { isServicePath, isSocket } from '../sandbox/service-path.ts'

/** In development the sandbox answers inside Vite's own server, and each change of it counts at once. */
export function sandboxInDev(): Plugin {
  return {
    name: 'sandbox-in-dev',
    apply: (_, { command, mode }) => command === 'serve' && mode !== 'test',
    configureServer(server) {
      // Services are found by their files, so Vite can't know who must be loaded anew.
      server.watcher.on('all', (_, file) => {
        if (/[\\/]sandbox[\\/](?!\.data)/.test(file)) server.environments.ssr.moduleGraph.invalidateAll()
      })
      const load = (file: string) => server.ssrLoadModule(`/sandbox/${file}`)
      const answer = getRequestListener(async (request, env) => (await load('app.ts')).app.fetch(request, env), {
        overrideGlobalObjects: false,
      })
      server.middlewares.use((request, response, next) => {
        if (isServicePath(request.url ?? '')) answer(request, response).catch(next)
        else next()
      })
      server.httpServer?.on('upgrade', async (request, socket, head) => {
        if (isSocket(request.url)) (await load('sockets.ts')).openSocket(request, socket, head)
      })
    },
  }
}
