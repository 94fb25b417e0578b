/** Says openly that the town has none of it, and what one can do instead. */
import { needs } from '../../../tools/hearing/needs'
import { openers } from '../abilities/talk'
import { isIn } from '../asker'
import { find } from '../find/find'
import type { Answer } from '../reply'
import { heldAt, ofTown, promotionsOf, promotionWords, publishes } from './lists'
import { lacking, type Occasion } from './occasion'
import { toNeighbours } from './pages'
import { introduced } from './shop-words'
import { askButton, callShop, opens } from './suggestions'

export function findNothing(occasion: Occasion): Answer {
  const { search: { among, notices }, more } = occasion
  if (more) return { text: '就这些了，没有更多的了。换个想法试试？', suggestions: [askButton('附近有什么好吃的'), askButton('今天有什么优惠')] }
  return among === 'offers' ? noOffers(occasion) : notices ? noPosts(occasion) : noShop(occasion)
}

function noOffers({ asker, finding: { shops }, search: { need } }: Occasion): Answer {
  // Broad needs have no word of their own.
  const what = need?.found.length ? need.name : ''
  const posts = promotionsOf(shops.length ? shops : asker.town.shops.filter(shop => isIn(shop, asker.district)), asker)
  const told = promotionWords(posts, asker)
  return {
    text: `${what || '这会儿'}暂时没有能领的券。${what && heldAt(shops, asker)}${told}`, posts,
    suggestions: what ? [askButton(`看看${what}`), askButton('今天有什么优惠')] : [askButton('附近有什么好吃的')],
  }
}

function noPosts({ asker, finding: { missing, own, unmet }, search: { notices } }: Occasion): Answer {
  const town = notices!.isOfTown && !missing && !own ? ofTown(asker) : []
  if (town.length) return { text: `${unmet ? `${unmet}。` : ''}城里在办：${town.join('；')}。街坊没有发别的${notices!.name}。`, suggestions: [publishes(notices!), askButton('社区有什么新鲜事')] }
  const what = missing && notices!.isExact ? `说到“${missing}”的帖子` : notices!.name
  return {
    text: `社区里现在没有${own ? '别人' : ''}${what}${own ? `，只有你自己发的“${own}”` : ''}。${notices!.advice ?? '可以自己发一条，街坊看到会联系你。'}`,
    suggestions: [publishes(notices!), askButton('社区有什么新鲜事')],
  }
}

function noShop(occasion: Occasion): Answer {
  if (!occasion.asker.town.shops.length) return { text: '城里还没有商家，您来得真早。自己有店的话，可以申请入驻。', suggestions: [opens('申请入驻', '/pages/merchant/apply'), toNeighbours] }
  const { asker, search, finding: { missing, closed } } = occasion
  const { need, amenities } = search
  const what = missing || need?.found.length ? lacking(search) : amenities.at(0)?.name
  if (closed) return { text: `${closed.name}可能有${what ?? ''}，不过最近没有营业${introduced(closed)}。`, shops: [closed], suggestions: callShop(closed) }
  if (asker.besides) return { text: `除了${asker.besides}，没找到别的${search.said ?? need?.called ?? '店'}。`, suggestions: openers }
  const kin = need?.kin ? find(asker, { ...search, need: needs.get(need.kin), said: undefined }, []).shops : []
  if (kin.length) return {
    text: `本地还没有登记${what}。最接近的是${kin[0].name}${introduced(kin[0])}。去之前先打个电话问一声。`,
    shops: kin, suggestions: callShop(kin[0]),
  }
  // Not the same question again.
  const others = openers.filter(({ text }) => !need || !text.endsWith(need.name))
  return {
    text: `本地还没有登记${what ?? '这个'}。`
      + (need ? `${need.instead ?? '手机地图里也许有，也可以在社区问问街坊'}。` : '换个说法，或者看看这些？'),
    suggestions: need ? [toNeighbours, ...others] : others,
  }
}
