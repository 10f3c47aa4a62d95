import type { FastifyInstance } from 'fastify'
import type { Settings } from '../settings'

/** Tells the route map (public/static/html/map.html) which map service it may load, if any. */
export function mapService(app: FastifyInstance, { map }: Settings) {
  const query = new URLSearchParams({ v: '1.0', type: 'webgl', ak: map.key })
  const service =
    map.url && map.key ? { script: `${map.url}/api?${query}`, global: map.global } : {}
  app.get('/cloud/map-service', async () => service)
}
