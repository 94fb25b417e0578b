/** What people ask that no record of the town holds, each with who does know. */
import { callNeighbour, serviceWords } from '../facts'
import { asks, opens } from '../suggestions'
import { type Ability, says } from './ability'

/**
 * Answers questions on matters that lie outside the town's records by naming who can help, such as
 * a hotline, another app or the shop itself. Nearly all are fixed sentences made by `says`; only
 * `company` looks into the town's services while it answers.
 */
export const elsewhere = {
  routes: says('路线、公交和打车的价钱我查不到，手机地图里查得准。要去哪家店，说出店名，我告诉你地址和远近。',
  ),
  tickets: says('车票、机票我买不了也查不到：火车票在 12306 上看车次和余票，汽车票打客运站的电话问。',
  ),
  bills: says('话费、水电燃气费这里交不了：微信、支付宝的“生活缴费”，或者营业厅、运营商自己的App里都能交。',
  ),
  games: says('那不是在这个App里付的，我查不到：去付款的那个软件里找订单或客服，未成年人充值可以申请退款；在微信里能看到是谁收的钱。',
  ),
  people: says('私人的电话、住址我没有，也不会帮忙打听。只有街坊自己发在“便民服务”里的联系方式，我才能告诉你；找店家，说店名就行。',
  ),
  authorities: says('办证、补贴、噪音和管理上的事我这里办不了：小区里的先找物业，别的打 12345 政务热线，会告诉你去哪个窗口、带什么材料；欠薪、社保卡打 12333；银行卡丢了，先打银行的电话挂失。', { text: '打 12345', action: 'call_service', params: { phone: '12345' }, display_type: 2 },
  ),
  holidays: says('过节开不开门，店里多半没写，临近了会在社区里说。去之前打个电话最稳妥：说出店名，我把电话给你。',
  ),
  company: {
    // Offers at most two services whose category contains 兴趣, and a call button for the first
    // alone. When there are none, the list drops out of the sentence and the general advice still
    // stands.
    answer: ({ town }) => {
      const classes = town.services.filter(({ categoryName }) => categoryName.includes('兴趣')).slice(0, 2)
      return {
        text: `一个人是会闷，出来和街坊坐坐就好了。${classes.length ? `这些是大家一起的：${classes.map(service => `\n· ${serviceWords(service)}。${service.description}`).join('')}\n` : ''}社区里也常有活动，或者自己发一条约人。`,
        services: classes, suggestions: [...classes.slice(0, 1).flatMap(callNeighbour), asks('最近有什么活动'), opens('发一条约人', '/pages/community/publish?type=post')],
      }
    },
  } satisfies Ability,
  caring: says('怎么做、怎么养护，我不敢乱教。可以在社区问问街坊；说出要修、要买的是什么，我帮你找店家问。', opens('问问街坊', '/pages/community/publish?type=post'),
  ),
}
