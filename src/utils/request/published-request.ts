import { deletedRecordCode, showRefusalAndLeave } from '../failed-tap'
import { refusalTextOf, showError } from '../failures'
import { apiBaseUrl } from '../settings'
import { MinRequest, type RequestOptions, type ServerReply } from './min-request'

/** Codes of refusals that aren't shown here. Either the caller shows them, or the shopper needn't know. */
const silentCodes = new Set(
  (
    '010021 011011 130193 130191 130194 130190 130046 010149 599 010203 010204 280094 130196 130213 130300 130210 ' +
    '130211 130212 253509 050167 253510 253511 253512 050805 130026 130028 070137 130304 253503 253506 130197'
  ).split(' '),
)

interface Options extends RequestOptions {
  hideErrorMessage?: boolean
}

/**
 * Client for code outside of the app's own modules, such as the shop's pages in a web view. Shows refusals itself,
 * since that code doesn't.
 */
class PublishedRequest extends MinRequest {
  override async request<T>(options: Options): Promise<ServerReply<T>> {
    try {
      return await super.request<T>(options)
    } catch (error) {
      const { code } = Object(error) as Partial<ServerReply>
      if (code === deletedRecordCode) await showRefusalAndLeave(error as ServerReply)
      else if (refusalTextOf(error) && !options.hideErrorMessage && !silentCodes.has(String(code))) showError(error)
      throw error
    }
  }
}

export const publishedRequest = new PublishedRequest()
publishedRequest.setConfig((config) => ({ ...config, baseURL: apiBaseUrl }))
