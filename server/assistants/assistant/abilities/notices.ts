/** What people look for in the community. */
import type { Post } from '../../../messaging/community/tables'

/** Posts that are looked for, by their types and, where a type holds more, by words in them. */
export interface Notices {
  types: Post['type'][]
  found?: string[]
  /** What the answer begins with. */
  opening: string
  /** How an answer calls them when there are none. */
  name: string
  /** What speaks of something else is no answer. */
  isExact?: true
  /** What one can do besides. */
  advice?: string
  /** The town tells of such things itself, too. */
  isOfTown?: true
  /** Which form publishes the same wish; else a plain post. */
  publish?: 'job-posting' | 'job-seeking'
}

export const notices = {
  jobs: { types: [3], opening: '正在招人的有：', name: '招聘的帖子', publish: 'job-seeking' },
  seekers: { types: [4], opening: '正在找活干的有：', name: '求职的帖子', advice: '要招人，也可以在社区发一条招聘，写上工资和电话。', publish: 'job-posting' },
  secondhand: { types: [6], opening: '街坊在转让：', name: '二手东西', isExact: true },
  rentals: { types: [1, 2, 6], found: ['出租', '招租', '合租', '转租'], opening: '社区里有人在出租：', name: '出租房' },
  rides: { types: [1, 2], found: ['拼车', '顺风车', '包车', '代驾'], opening: '社区里有人说到：', name: '拼车和打车的帖子' },
  adoptions: { types: [1, 2, 6], found: ['领养', '送养'], opening: '社区里有人在送养：', name: '送养宠物的帖子' },
  news: { types: [1, 2], opening: '社区里最近在说：', name: '新帖子' },
  outages: { types: [2], found: ['停水', '停电', '停气', '通知', '修路', '封路', '检修'], isExact: true, opening: '社区里的通知：', name: '停水停电的通知', advice: '只有自己家没水没电的话，对我说“修水管”“找电工”。' },
  events: { types: [1, 2], found: ['活动', '讲座', '义诊', '演出', '展览', '表演', '比赛', '广场舞', '庙会', '集市', '灯会', '体检'], opening: '最近可以去的有：', name: '活动', isOfTown: true },
  lost: { types: [1, 2], found: ['捡到', '丢', '失物', '寻'], opening: '社区里有人说：', name: '说到它的帖子', isExact: true, advice: '捡到、丢了东西，都可以在社区发一条；证件和贵重东西，交给派出所或者去那里问最稳妥。' },
} satisfies Record<string, Notices>
