/** What people ask that no record of the town holds, each with who does know. */
import { lines } from '../tell/lines'
import { callNeighbour, serviceWords } from '../tell/neighbours'
import { asks, opens } from '../tell/suggestions'
import { says } from './ability'

export const elsewhere = {
  routes: says({ 从高铁站怎么去温泉那边: '路线、路况、班次和打车的价钱我查不到，手机地图里查得准。要去哪家店，说出店名，我告诉你地址和远近。' }),
  tickets: says({
    搞张车票回老家过年: '车票、机票我买不了也查不到：火车票的事问 12306，汽车票问客运站。',
    电影票怎么买: '电影票、演出票这里买不了也退不了，在卖票的软件里办。',
  }),
  bills: says({ 充话费怎么充: '话费、物业费、水电燃气费和公交卡，这里都交不了也查不到：问收费的那一家。' }),
  games: says({
    小孩拿我手机乱买东西能追回来吗: '别的软件里的事我查不到，也办不了：在那个软件里找订单或客服。',
    淘宝的快递到哪了: '快递我查不到：在买东西的软件里看物流，或者打快递员的电话。',
  }),
  people: says({ 我楼下王阿姨的电话你有没有: '私人的电话、住址我没有，也不会帮忙打听。只有街坊自己发在“便民服务”里的联系方式，我才能告诉你；找店家，说店名就行。人走丢了、联系不上又担心，打 110。' }),
  holidays: says({ 元旦放假你们这些店开不开: '过节开不开门，店里多半没写，临近了会在社区里说。去之前打个电话最稳妥：说出店名，我把电话给你。' }),
  company: says({
    老伴走了一个人屋里冷清: ({ town }) => {
      const classes = town.services.filter(({ categoryName }) => categoryName.includes('兴趣')).slice(0, 2)
      return {
        text: `${classes.length ? `这些是大家一起的：${lines(classes, service => `${serviceWords(service)}。${service.description}`)}\n` : ''}社区里也常有活动，或者自己发一条约人：写上做什么、几点、在哪里。`,
        services: classes, suggestions: classes.slice(0, 1).flatMap(callNeighbour),
      }
    },
    '婆婆一个人在家无聊,社区有没有下棋的': '一家人的事我帮不上；说不开，社区居委会有人帮着调解。',
    '离了两年了 你这上面能相亲不哈哈': '介绍对象我帮不上，多去人多的活动，容易认识人。',
    我想找个人说说话: '心里闷，可以打 12356 心理热线，有人听你说。',
  }, asks('最近有什么活动'), opens('发一条约人', '/pages/community/publish?type=post')),
}
