/** Schemes of the links that open the app, such as `varnel://…`. */
export const linkSchemes = {
  // `allinpaysdk` is for the payment provider's cashier, which opens in Alipay and then returns to the app.
  android: ['varnel', 'allinpaysdk'],
  ios: ['varnel'],
}
