import type { Call, OpenCall, UserCall } from './call'

/** What a caller must have: nothing, a login, a certified person too, a chosen company too. */
export type Access = 'open' | 'login' | 'certified' | 'firm'

interface RouteOptions {
  /**
   * A handler runs in one transaction. One that awaits, or whose writes must outlast a refusal
   * (a code that is used up by a wrong try), sets this to false and opens its own.
   */
  atomic?: boolean
  /**
   * The body's `id` names a record that this only adds something to, such as a reply. Several people
   * may do so at once, so it is taken whatever the page has seen of the record.
   */
  adds?: boolean
  /** It undoes nothing that anybody has entered, as when a chat is marked as read, and is never refused for that. */
  isUpkeep?: boolean
}

export interface Route extends RouteOptions {
  method: string
  path: string
  access: Access
  handle(call: OpenCall): unknown
}

function verbs<C extends OpenCall>(access: Access) {
  const verb =
    (method: string) =>
    (path: string, handle: (call: C) => unknown, options?: RouteOptions): Route => ({
      ...options,
      method,
      path,
      access,
      handle,
    })
  return { get: verb('GET'), post: verb('POST'), put: verb('PUT'), del: verb('DELETE') }
}

export const { get, post, put, del } = verbs<Call>('firm')
export const certified = verbs<UserCall>('certified')
export const loggedIn = verbs<UserCall>('login')
export const open = verbs<OpenCall>('open')

const isValue = (segment: string) => segment.startsWith(':')

/** Finds the route of a call. A fixed path wins over one with `:name` values. */
export function createRouter(routes: readonly Route[]) {
  const fixed = new Map<string, Route>()
  const withValues: { route: Route; segments: string[] }[] = []
  const taken = new Set<string>()

  for (const route of routes) {
    const shape = `${route.method} ${route.path.replace(/:\w+/g, ':')}`
    if (taken.has(shape)) throw new Error(`Two routes answer ${shape}`)
    taken.add(shape)
    const segments = route.path.split('/')
    if (segments.some(isValue)) withValues.push({ route, segments })
    else fixed.set(shape, route)
  }

  return (method: string, pathname: string) => {
    const exact = fixed.get(`${method} ${pathname}`)
    if (exact) return { route: exact, path: {} }

    const given = pathname.split('/')
    const match = withValues.find(
      ({ route, segments }) =>
        route.method === method &&
        segments.length === given.length &&
        segments.every((segment, at) => isValue(segment) || segment === given[at]),
    )
    if (!match) return undefined
    const values = match.segments.flatMap((segment, at) =>
      isValue(segment) ? [[segment.slice(1), decodeURIComponent(given[at])]] : [],
    )
    return { route: match.route, path: Object.fromEntries(values) as Record<string, string> }
  }
}
