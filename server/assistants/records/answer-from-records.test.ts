/** A table is enough: the engine counts, names, sums, compares and puts together whatever it holds. */
import { expect, test } from 'vitest'
import { answerFromRecords } from './answer-from-records'
import { namedIn } from './named'
import { source } from './source'

interface Book { title: string; pages: number; isRead: boolean }
const books: Book[] = [{ title: '老街故事', pages: 120, isRead: true }, { title: '种桂花', pages: 80, isRead: false }, { title: '淦河的鱼', pages: 300, isRead: false }]
const shelf = source<Book>('books', {
  called: '书', unit: '本', said: /书/, untold: /[精平]装/, rows: () => books, call: ({ title }) => title, named: text => namedIn(text, books, ({ title }) => title),
  traits: [{ said: /(?:看|读)[过完]/, called: '看过', is: ({ isRead }) => isRead }],
  values: [{ said: /厚|页/, called: '厚', unit: '页', most: '最厚', least: '最薄', of: ({ pages }) => pages }],
})

interface Loan { who: string; at: string }
const loans: Loan[] = [{ who: '小安', at: '2026-12-22T04:00:00.000Z' }, { who: '小安', at: '2026-12-21T04:00:00.000Z' }, { who: '阿澄', at: '2026-12-21T12:00:00.000Z' }]
const lent = source<Loan>('loans', { called: '借书', unit: '次', said: /借/, rows: () => loans, at: ({ at }) => at, who: ({ who }) => who, nameOf: ({ who }) => who, call: ({ who }) => who })

test.each([
  ['有几本书', /^书有3本/], ['没看过的有哪几本', /^没看过的书有2本：种桂花、淦河的鱼/], ['哪本最厚', /^最厚的是淦河的鱼（300页）/], ['一百页以上的书有没有看过的', /^有，.*1本：老街故事/],
  ['种桂花看过没有', /^种桂花没看过/], ['老街故事和种桂花哪本厚', /^老街故事多40页/], ['没看过的里面哪本最厚，有多少页', /淦河的鱼.*300页/],
  ['昨天借了几次', /^昨天借书有1次/], ['前天晚上谁借的', /阿澄$|阿澄。/], ['这周哪天借得最多', /12月21日周一（2次）/], ['昨天比前天少几次', /^昨天比前天少1次/], ['昨天借的都还了没有', /昨天借书有1次/],
  // What a question names, the next one is about, too; and "都是谁" wants the names of those who were counted.
  ['老街故事有多少页，看过没有', /^老街故事厚120页。是的，老街故事看过。/], ['没看过的有几本，都是哪些', /^没看过的书有2本：种桂花、淦河的鱼。$/],
  // What isn't there beside what is, and what nobody notes, is said.
  ['老街故事和牛奶哪个厚', /^“牛奶”没算进去/], ['精装的种桂花多少页', /^精装的分不出来，只有全部的：种桂花.*80页/],
  // … whatever nobody took narrows the rows, and a further question that no table understands gets no other figure.
  ['昨天借了几次咖啡', /^“咖啡”没算进去，其余的是：昨天/], ['老街故事有多少页，作者带来几个读者', /120页。作者带来几个读者，App里没有记。/],
])('%s', (question, says) => expect(answerFromRecords([shelf, lent], question).text).toMatch(says))
