/** The groups of goals, each with the sentence for visitors who choose several goals of this group. */
export const goalGroups = [
  {
    id: 'growth',
    label: '成长探索',
    sentence: '你似乎正站在新知识的门口，想看看自己还能长成什么样。',
  },
  {
    id: 'action',
    label: '行动建设',
    sentence: '你似乎想把日子一件件搭稳，让每天都有看得见的进展。',
  },
  { id: 'wellbeing', label: '身心关系', sentence: '你似乎想先照顾好自己和身边的人，再慢慢走远。' },
] as const;

type GoalGroup = (typeof goalGroups)[number]['id'];

/**
 * Sentences for visitors who choose goals from two groups. The key consists of the ids of these groups, in the order of
 * `goalGroups`.
 */
export const pairSentences: Partial<Record<string, string>> = {
  'growth+action': '你似乎想一边学新东西，一边把它变成手里的成果。',
  'growth+wellbeing': '你似乎想在往前探索的同时，把身体和心情也带上。',
  'action+wellbeing': '你似乎想把事情做好，也把日子过好，两边都不落下。',
};

export const generalSentence = '你似乎正在给生活重新排序，就从最想先动的那一件开始。';

export const noGoalHint = '选一个目标，这里会出现你的起点。';

export interface ColdStartGoal {
  id: string;
  label: string;
  group: GoalGroup;
  sentence: string;
  /** The first step towards the goal. */
  todo: string;
}

export const coldStartGoals: readonly ColdStartGoal[] = [
  {
    id: 'learning',
    label: '学习提升',
    group: 'growth',
    sentence: '你似乎对某样东西起了好奇心，想认真学一学。',
    todo: '今晚选定一门课或一本书',
  },
  {
    id: 'creation',
    label: '创作表达',
    group: 'growth',
    sentence: '你似乎有话想说，正在找合适的方式把它做出来。',
    todo: '写下 3 个想动手的选题',
  },
  {
    id: 'direction',
    label: '探索方向',
    group: 'growth',
    sentence: '你似乎站在岔路口，想多看几条路再决定。',
    todo: '列出 3 个感兴趣但没试过的方向',
  },
  {
    id: 'work',
    label: '工作推进',
    group: 'action',
    sentence: '你似乎有一件重要的事，想让它稳稳往前走。',
    todo: '把手头最重要的任务拆成 3 步',
  },
  {
    id: 'habit',
    label: '习惯养成',
    group: 'action',
    sentence: '你似乎相信小事的力量，想让它每天发生一点。',
    todo: '选一件每天只要 10 分钟的小事',
  },
  {
    id: 'finance',
    label: '财务规划',
    group: 'action',
    sentence: '你似乎想弄清钱去了哪里，好让以后更从容。',
    todo: '先记一周的开销',
  },
  {
    id: 'health',
    label: '健康改善',
    group: 'wellbeing',
    sentence: '你似乎听见了身体的提醒，想对它好一点。',
    todo: '预约一次体检',
  },
  {
    id: 'emotion',
    label: '情绪调节',
    group: 'wellbeing',
    sentence: '你似乎想给自己的心情留一个说话的地方。',
    todo: '睡前用 1 分钟录下今天的感受',
  },
  {
    id: 'relationship',
    label: '关系经营',
    group: 'wellbeing',
    sentence: '你似乎想起了一些人，想离他们再近一点。',
    todo: '给一个想联系的人发条消息',
  },
];

export const goalDisplayOrder = [
  'learning',
  'work',
  'health',
  'habit',
  'emotion',
  'relationship',
  'finance',
  'creation',
  'direction',
];

export const offeredGoals: readonly ColdStartGoal[] = goalDisplayOrder.map((id) =>
  coldStartGoals.find((goal) => goal.id === id)!,
);

/** Returns the goals in the order of `coldStartGoals`, regardless of the order of the ids. */
export const goalsOf = (ids: readonly string[]): ColdStartGoal[] =>
  coldStartGoals.filter(({ id }) => ids.includes(id));

/** Returns a sentence about the chosen goals. */
export function startSentence(ids: readonly string[], customGoal = ''): string {
  if (customGoal.trim()) return generalSentence;
  const goals = goalsOf(ids);
  if (goals.length === 0) return noGoalHint;
  if (goals.length === 1) return goals[0]!.sentence;
  const groups = goalGroups.filter(({ id }) => goals.some(({ group }) => group === id));
  if (groups.length === 1) return groups[0]!.sentence;
  return pairSentences[groups.map(({ id }) => id).join('+')] ?? generalSentence;
}
