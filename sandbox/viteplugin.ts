import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import type { Connect, Plugin } from 'vite'
import { createSandbox, NO_ANSWER } from './server'

/** Serves the sandbox beside the app, under one address. */
export function sandboxServer(): Plugin {
  let answer: Connect.NextHandleFunction | undefined
  const start = () => {
    const { app } = createSandbox({ extraCompanies: Number(process.env.SANDBOX_COMPANIES ?? 0) })
    const listener = getRequestListener(async (request, { outgoing }) => {
      const reply = await app.fetch(request)
      if (reply.status !== NO_ANSWER) return reply
      outgoing.destroy()
      return RESPONSE_ALREADY_SENT
    })
    return ((request, response, next) => {
      if (!/^\/(kelvora|kelvora-ecommerce|outside|pictures|sandbox)(\/|$)/.test(request.url ?? '')) return next()
      void listener(request, response)
    }) satisfies Connect.NextHandleFunction
  }
  const use = ({ middlewares }: { middlewares: Connect.Server }) => {
    middlewares.use((request, response, next) => (answer ??= start())(request, response, next))
  }
  return { name: 'sandbox', configureServer: use, configurePreviewServer: use }
}
