/*
 * Mounts the sandbox's request handler inside Vite's own servers, so that the app and the sandbox
 * share one address. The development server uses a remembered town, calls its `keep` every two
 * seconds and stops when the HTTP server closes; the preview server gets a newly created town.
 * Requests whose path matches `served` go to the sandbox app, and the others pass on to Vite.
 * `configureServer` sets `begun`, and `transformIndexHtml` adds its tags only once that is set.
 */
import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import type { Connect, Plugin } from 'vite'
import { rememberedTown } from './memory.ts'
import { createSandbox, NO_ANSWER } from './server.ts'
import { createTown } from './town/town.ts'

const extraCompanies = Number(process.env.SANDBOX_COMPANIES ?? 0)

/** All but the control page, which Vite serves like the app's own files. */
const served = /^\/(kelvora|kelvora-ecommerce|outside|pictures|sandbox(?!\/controlpage))\//

function serve(town = createTown(extraCompanies)): Connect.NextHandleFunction {
  const { app } = createSandbox(town)
  const listener = getRequestListener(async (request, { outgoing }) => {
    const reply = await app.fetch(request)
    // NO_ANSWER is a signal and not a reply: the connection is cut, so the client sees a network
    // failure, and the returned constant keeps the listener from writing to it.
    if (reply.status !== NO_ANSWER) return reply
    outgoing.destroy()
    return RESPONSE_ALREADY_SENT
  })
  return (request, response, next) => {
    if (!served.test(request.url ?? '')) return next()
    void listener(request, response)
  }
}

/**
 * Serves the sandbox beside the app, under one address. The town of `npm start` remembers its people from one start to
 * the next; the walks begin in a new one.
 */
export function sandboxServer(): Plugin {
  let begun: number | undefined
  return {
    name: 'sandbox',
    configureServer(server) {
      const { middlewares, httpServer, config } = server
      // In middleware mode Vite has no HTTP server. Then nothing is mounted, and index.html stays
      // as it is because `begun` is never set.
      if (!httpServer) return
      const remembered = rememberedTown(extraCompanies)
      begun = remembered.begun
      const keeping = setInterval(remembered.keep, 2000)
      httpServer.once('close', () => clearInterval(keeping))
      middlewares.use(serve(remembered.town))
      // The path without a slash at its end does not match `served`, so it gets this far and is
      // rewritten to the control page, which Vite serves.
      middlewares.use((request, _, next) => {
        if (request.url === '/sandbox') request.url = '/sandbox/controlpage/'
        next()
      })
      const printUrls = server.printUrls.bind(server)
      server.printUrls = () => {
        printUrls()
        for (const url of server.resolvedUrls?.local ?? []) config.logger.info(`  ➜  Control page: ${url}sandbox`)
      }
    },
    transformIndexHtml(_, { path }) {
      if (!begun || path !== '/index.html') return
      return [
        { tag: 'meta', attrs: { name: 'town', content: String(begun) } },
        { tag: 'script', attrs: { type: 'module', src: '/sandbox/controlpage/newtown.ts' } },
      ]
    },
    configurePreviewServer({ middlewares }) {
      middlewares.use(serve())
    },
  }
}
