/** Error of a phone feature. `errMsg` begins with the feature's name, such as "request:fail timeout". */
export class PhoneError extends Error {
  constructor(
    readonly errMsg: string,
    readonly errCode = 0,
    options?: ErrorOptions,
  ) {
    super(errMsg, options)
  }
}
