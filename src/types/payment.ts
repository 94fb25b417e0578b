/** A payment as the backend announces it to the shop's phones. */
export interface PaymentNotice {
  /** Yuan, as a number or as its text. */
  amount: number | string
  /** "alipay"; anything else is WeChat. */
  channel?: string
}
