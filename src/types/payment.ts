/** A payment as the backend announces it to the shop's phones. */
export interface PaymentNotice {
  /** Yuan, as a number or as its text. */
  amount: number | string
  /** "alipay"; "cash" and "transfer" for what the shop took itself; anything else is WeChat. */
  channel?: string
  /** What the sum doesn't tell: "用券抵¥6", a gift, a card. */
  about?: string
}
