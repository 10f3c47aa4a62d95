export const NETWORK_TIMEOUT = 60_000
export const NETWORK_FAILURE = '网络连接失败，请检查网络后重试'

/** Calls an object or function of the cloud space. Fails with a text that can be shown. */
export async function callCloud<Result>(name: string, body: object, timeout = NETWORK_TIMEOUT) {
  try {
    const response = await fetch(`/cloud/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(timeout),
    })
    return (await response.json()) as Result
  } catch (error) {
    throw (error as Error).name === 'TimeoutError' ? '请求超时，请稍后重试' : NETWORK_FAILURE
  }
}
