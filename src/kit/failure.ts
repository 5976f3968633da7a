/** The one kind of failure that a phone feature answers with. */
export class PhoneError extends Error {
  constructor(
    readonly errMsg: string,
    readonly errCode = 0,
    options?: ErrorOptions,
  ) {
    super(errMsg, options)
  }
}
