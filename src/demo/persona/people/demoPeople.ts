import type { GraphEdge, GraphPerson, RelationTone } from '#features/people/graph/graphPerson.ts';

/** A conversation or an email in which a person was mentioned. */
interface DemoMention {
  /** The day, for example "2026-09-26". */
  date: string;
  src: '邮件' | '对话';
  text: string;
}

export interface DemoPerson extends GraphPerson {
  last: string;
  /** The mentions of this person as evidence, newest first. */
  ev: readonly DemoMention[];
}

type Relation = '同事' | '家人' | '朋友';

const tones: Record<Relation, RelationTone> = { 同事: 'work', 家人: 'family', 朋友: 'friend' };

/** Each text continues a sentence that begins with the name of a person. */
const colleagueMentions = [
  '和你过了一遍 Q4 的项目排期',
  '在周会上和你同步了进度',
  '发来了评审会的纪要',
  '问你下午能不能聊一个方案',
  '和你一起审了需求文档',
  '跟你去拜访了一位客户',
  '提醒你交周报',
  '分享了一份行业报告',
];

const closeMentions = [
  '打来电话，问你最近怎么样',
  '周末和你一起吃了顿饭',
  '发来几张家里的照片',
  '和你约好下周见面',
];

const mentionDates = [
  '2026-09-26',
  '2026-09-24',
  '2026-09-19',
  '2026-09-15',
  '2026-09-11',
  '2026-09-03',
  '2026-08-28',
  '2026-08-20',
];

const lastMentions = ['昨天', '3 天前', '上周', '上周', '2 周前', '3 周前', '上月', '上月'];

export const newestFirst = (mentions: readonly DemoMention[]): DemoMention[] =>
  mentions.toSorted((one, other) => other.date.localeCompare(one.date));

/** Returns a sample person with `count` mentions. The same arguments always give the same mentions. */
export function demoPerson(
  id: string,
  name: string,
  type: Relation,
  count: number,
  alias = '',
): DemoPerson {
  const seed = id.length + id.charCodeAt(0);
  const texts = type === '同事' ? colleagueMentions : closeMentions;
  const mentions = Array.from({ length: count }, (_, at): DemoMention => {
    const text = texts[(3 * at + seed) % texts.length]!;
    return {
      date: mentionDates[(2 * at + seed) % mentionDates.length]!,
      src: (at + seed) % 3 === 1 ? '邮件' : '对话',
      text: name + text,
    };
  });
  return {
    id,
    name,
    alias,
    type,
    typeTone: tones[type],
    last: lastMentions[seed % lastMentions.length]!,
    ev: newestFirst(mentions),
  };
}

export const demoPeople: readonly DemoPerson[] = [
  demoPerson('jm', '季明', '同事', 2, '老季'),
  demoPerson('zk', '周可', '同事', 3),
  demoPerson('lzx', '林知夏', '同事', 1),
  demoPerson('hyz', '何亦舟', '同事', 4),
  demoPerson('sjm', '沈嘉木', '同事', 2),
  demoPerson('gy', '顾言', '同事', 1),
  demoPerson('xar', '许安然', '同事', 3),
  demoPerson('ly', '陆远', '同事', 5, '远哥'),
  demoPerson('fq', '方晴', '同事', 2),
  demoPerson('sm', '宋淼', '同事', 1),
  demoPerson('lye', '梁叶', '同事', 3),
  demoPerson('tg', '唐果', '同事', 2),
  demoPerson('yd', '严冬', '同事', 1),
  demoPerson('hs', '韩松', '同事', 4),
  demoPerson('yq', '叶青', '同事', 1),
  demoPerson('wl', '魏来', '同事', 2),
  demoPerson('bs', '白鹭', '同事', 1),
  demoPerson('mom', '妈妈', '家人', 4),
  demoPerson('dad', '爸爸', '家人', 2),
  demoPerson('xb', '小北', '朋友', 3),
  demoPerson('az', '阿泽', '朋友', 1),
];

/** Relations between two people. Each number is a position in `demoPeople`, and the first position is 1. */
const links: readonly [one: number, other: number, label: string][] = [
  [1, 2, '同在 Q4 排期会'],
  [1, 4, '同一项目组'],
  [2, 4, '同一项目组'],
  [4, 14, '一起做客户拜访'],
  [14, 11, '评审会同席'],
  [3, 5, '同一团队'],
  [5, 6, '同一团队'],
  [7, 8, '一起 review 文档'],
  [8, 9, '周会同席'],
  [8, 11, '评审会同席'],
  [9, 10, '同一团队'],
  [12, 16, '一起写周报'],
  [13, 15, '评审会同席'],
  [17, 1, '同在 Q4 排期会'],
  [18, 19, '夫妻'],
  [20, 21, '互相认识'],
];

export const demoRelations: readonly GraphEdge[] = links.map(([one, other, label]) => ({
  a: demoPeople[one - 1]!.id,
  b: demoPeople[other - 1]!.id,
  label,
}));
