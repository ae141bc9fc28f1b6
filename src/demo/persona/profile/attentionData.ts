/*
 * Holds the sample interests of the demo persona and the preset keywords for topics and goals. A
 * compact table of axes is expanded into weighted terms, and the ranked topics then borrow counts
 * and terms from the axes by position. The preset keywords are looked up by the name of a topic
 * and reuse the goal keywords and the axis terms. All of this is computed once while the module
 * loads, so the constants must stay in their present order.
 */
import type {
  AttentionTopic,
  AttentionTopicPresetKeywords,
  RecentAttentionTopic,
} from '#features/profile/attention.ts';

type Term = RecentAttentionTopic['terms'][number];

/** An area of the user's interests, with the words that the user says about this area. */
export interface AttentionAxis {
  dimension_id: string;
  name: string;
  score: number;
  mention_count: number;
  terms: Term[];
}

/**
 * Expands one row of the table. The words are separated by single spaces, so a term can't contain
 * a space. Weights fall by 7 and counts by 1 per word: the twelve words of the first axis run from
 * weight 100 down to 23 and from 24 mentions down to 13. More than 15 words would give negative
 * weights. A score of 92 becomes 55 mentions.
 */
const axis = (dimension_id: string, name: string, score: number, words: string): AttentionAxis => ({
  dimension_id,
  name,
  score,
  mention_count: Math.round(score * 0.6),
  terms: words.split(' ').map((term, index) => ({
    term,
    weight: 100 - 7 * index,
    mention_count: 24 - index,
  })),
});

/**
 * The order matters beyond display, because demoAttentionTopics pairs these axes with its topics
 * by index.
 */
export const demoAttentionAxes: readonly AttentionAxis[] = [
  axis(
    'technology',
    '技术与 AI',
    92,
    '实时转写 会议纪要 声纹 大模型 提示词 语音识别 智能体 知识库 开源 隐私 自动化 多语言',
  ),
  axis('leisure', '兴趣与休闲', 68, '徒步 播客 咖啡 摄影 展览 露营'),
  axis('work', '工作与职业', 61, '评审会 排期 复盘 用户访谈 汇报 协作'),
  axis('projects', '项目与执行', 55, '里程碑 验收 需求 灰度 上线'),
  axis('emotion', '情绪与心理', 44, '放松 焦虑 期待 平静 成就感'),
  axis('sleep', '睡眠作息', 38, '早睡 午休 失眠 闹钟 晨跑'),
  axis('finance', '理财消费', 26, '记账 预算 基金'),
];

/**
 * The topics, by rank. Each of the first topics has the words of the axis at the same index. The user has never mentioned
 * the others.
 */
const topicTable: [AttentionTopic, name: string, share: number, change?: number][] = [
  ['technology_frontier', '科技与前沿', 25, 1],
  ['travel_life', '旅行与生活', 19, 1],
  ['work_efficiency', '职场与效率', 17, 0],
  ['design_creation', '设计与创作', 15, -1],
  ['psychology_self', '心理与自我', 12],
  ['sports_health', '运动与健康', 8, -1],
  ['business_wealth', '商业与财富', 4, 0],
  ['learning_research', '学习与研究', 0],
  ['film_reading', '影视与阅读', 0],
  ['emotion_social', '情感与社交', 0],
  ['family_companionship', '家庭与陪伴', 0],
  ['society_current_affairs', '社会与时事', 0],
];

/**
 * With seven axes, the topics at index 0 to 6 get the ranks 1 to 7, and the later ones all share
 * rank 8 with no mentions and no terms.
 */
export const demoAttentionTopics: readonly RecentAttentionTopic[] = topicTable.map(
  ([topic, name, share_percent, rank_change], index) => ({
    topic,
    name,
    share_percent,
    rank: Math.min(index, demoAttentionAxes.length) + 1,
    rank_change,
    mention_count: demoAttentionAxes[index]?.mention_count ?? 0,
    terms: demoAttentionAxes[index]?.terms ?? [],
  }),
);

/** Keywords by the id of a goal in `coldStartGoals`. */
const goalKeywords: Partial<Record<string, string[]>> = {
  learning: ['读书', '课程', '笔记'],
  creation: ['选题', '写作', '灵感'],
  direction: ['新尝试', '可能性'],
  work: ['优先级', '拆解', '推进'],
  habit: ['节奏', '打卡', '小事'],
  finance: ['记账', '预算'],
  health: ['运动', '体检', '睡眠'],
  emotion: ['感受', '情绪', '放松'],
  relationship: ['家人', '朋友', '联系'],
};

/**
 * An unknown id gives an empty list. A known id gives the stored array itself, so callers must not
 * change it.
 */
export const keywordsOfGoal = (id: string): string[] => goalKeywords[id] ?? [];

/**
 * Filtering rather than finding one axis means that an unknown id gives an empty list instead of
 * an error.
 */
const termsOfAxis = (id: string): string[] =>
  demoAttentionAxes
    .filter(({ dimension_id }) => dimension_id === id)
    .flatMap(({ terms }) => terms.map(({ term }) => term));

/** Keywords by the name of a topic, because the answers of the onboarding demo contain no topic ids. */
const topicPresetKeywords: Partial<Record<string, string[]>> = {
  职场与效率: ['OKR', '会议纪要', '日程', '周报', '优先级', '协作', '复盘'],
  商业与财富: keywordsOfGoal('finance'),
  学习与研究: [...keywordsOfGoal('learning'), '论文', '方法论', '知识体系'],
  科技与前沿: termsOfAxis('technology'),
  心理与自我: termsOfAxis('emotion'),
  运动与健康: keywordsOfGoal('health'),
  设计与创作: [...keywordsOfGoal('creation'), '配色', '排版'],
  影视与阅读: ['小说', '纪录片', '书单', '影评'],
  情感与社交: keywordsOfGoal('relationship'),
  家庭与陪伴: ['亲子', '晚餐', '周末', '爸妈'],
  旅行与生活: ['路线', '民宿', '美食', '拍照'],
  社会与时事: ['新闻', '政策', '公益'],
};

/**
 * The label must equal the name of a topic exactly, so callers trim it first. An empty result
 * tells previewAttentionAxes to use the label as the only term.
 */
export const presetKeywordsOf = (label: string): string[] => topicPresetKeywords[label] ?? [];

/**
 * A topic renamed in topicTable needs the same new name in topicPresetKeywords, or its keywords
 * become empty here.
 */
export const demoPresetTopics: readonly AttentionTopicPresetKeywords[] = demoAttentionTopics.map(
  ({ topic, name }) => ({ topic, label: name, keywords: presetKeywordsOf(name) }),
);
