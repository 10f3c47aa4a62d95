/** The settings that the server writes into the page that loads the app. */
export interface Deployment {
  appCode: string
}

export const deployment: Deployment = JSON.parse(
  document.getElementById('deployment')?.textContent ?? '{}',
)
