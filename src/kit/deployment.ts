/*
 * Parses the deployment's data from the page once, at load; without its element, `{}`.
 */
import type { Deployment } from '@common/deployment'

export const deployment: Deployment = JSON.parse(
  document.getElementById('deployment')?.textContent ?? '{}',
)
