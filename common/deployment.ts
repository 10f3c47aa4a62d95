/** The settings that the server writes into the page that loads the app. */
export interface Deployment {
  appCode: string
  /** The terms that a company accepts by its certification. */
  agreement: { title: string; url: string }
  maxUploadMb: number
  /** Where the business service has its own web pages. */
  webHost: string
}
