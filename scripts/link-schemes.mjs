/** Links that begin like this open the app. */
export const linkSchemes = {
  // By the second one the payment provider's cashier in Alipay leads back.
  android: ['varnel', 'allinpaysdk'],
  ios: ['varnel'],
}
