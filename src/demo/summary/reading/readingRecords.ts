/*
 * Supplies the sample records of the reading page and the content behind them. One record has a
 * written transcript and a summary of several sections, parsed once when the module loads. For the
 * others, the transcript and the summary are both derived from the record's short summary. The id
 * of the design record decides which of the two applies, so the list, the transcript and the
 * detail view must agree on it.
 */
import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { SummarySection } from '#models/summary/records.ts';

/**
 * Fills in the fields that are the same for all samples, so an entry states only what differs.
 * Each sample counts as finished and unedited, and its update time equals its creation time.
 */
const record = (
  id: number,
  title: string,
  created_at: string,
  duration_sec: number,
  summary: string,
): Moment => ({
  id,
  title,
  summary,
  created_at,
  updated_at: created_at,
  duration_sec,
  type: 'conversation',
  status: 'done',
  transcript_revision: 1,
  transcript_user_edited: false,
  processing_generation: 1,
  realtime_finalization_accepted: false,
});

/** The id of the only record that can be edited. */
export const designTalkId = -9102;

/**
 * The records run from newest to oldest, and their ids must be unique because selection, removal
 * and favourites go by id. `filterRecords` compares a day with the start of the creation time as
 * text, so the date written here counts, without any time zone conversion: `2026-09-21` matches
 * four records. The tests rely on these counts and on words in the titles and summaries, so a
 * changed sample may need a changed test.
 */
export const readingSampleRecords: readonly Moment[] = [
  record(
    -9101,
    '奥兹玛问题与宇称不守恒',
    '2026-09-22T09:59:00+08:00',
    1128,
    '讲者从“怎样向外星人说清左和右”讲起，一步步说明弱相互作用为什么让宇称不再守恒。',
  ),
  record(
    designTalkId,
    'AI UI设计：从基础问题到进阶方法',
    '2026-09-21T14:49:00+08:00',
    927,
    'AI 让界面设计的探索更快更广，但先定义问题、再判断层级与体验，仍然是设计师的工作。',
  ),
  record(
    -9103,
    'AI制作效果分享与文章导读',
    '2026-09-21T14:48:00+08:00',
    38,
    '快速展示几张由 AI 制作的界面，并推荐了一篇讲解提示方法的文章。',
  ),
  record(
    -9104,
    '录音 · 14:39',
    '2026-09-21T14:39:00+08:00',
    245,
    '设计评审先确定阅读任务，再比较信息密度与层级，最后检查折叠和导航。',
  ),
  record(
    -9105,
    '使用 AI 做一流 UI 设计',
    '2026-09-21T14:36:00+08:00',
    843,
    '好的结果来自好的参考：先收集一流案例，再让 AI 沿着明确的方向反复生成和取舍。',
  ),
];

/** The transcript of the record about design. */
const designTalkLines = [
  '为什么 AI 做出来的界面看起来都差不多？因为大家给它的要求也差不多，只说了“好看”和“现代”。',
  '模型倾向于多数人的选择。你不说清楚要什么，它就给你最常见的那一种。',
  '所以要先观察用户、把问题定义清楚，再去发散。双钻流程没有过时，只是每一步都更快了。',
  '我们试过两种做法：用种子图固定风格，再让几个智能体互相评审。放到具体任务里，它们才显出差别。',
];

/**
 * Records other than the design one get a single line, their summary, or one empty line if it is
 * missing. The result is never an empty array.
 */
export const linesOf = ({ id, summary = '' }: Moment): string[] =>
  id === designTalkId ? designTalkLines : [summary];

/** The summary of the record about design. `ReadingSpeakersEditor` adds a section about the speaker. */
export const designTalkSections: readonly SummarySection[] = parseSummaryDocumentReply({
  document: {
    documentId: 'demo-reading',
    revision: '1',
    templates: [
      {
        templateId: 'reading-content',
        title: '正文',
        fullContentTemplate: {
          sections: [
            {
              title: '为什么看起来都一样',
              items: [
                { text: '要求太笼统，模型就选择**最常见**的样子。' },
                { text: '风格词不能代替对任务的说明。' },
              ],
            },
            {
              title: '进阶方法',
              items: [
                { text: '先观察用户，定义问题，再发散。' },
                { text: '用种子图固定风格，让智能体互相评审。' },
              ],
            },
          ],
        },
      },
      {
        templateId: 'reading-decisions',
        title: '结论',
        decisionsTemplate: {
          decisions: [
            { title: '每次生成之前先写下阅读任务', reason: '没有任务，就分不出哪一稿更好。' },
          ],
        },
      },
      {
        templateId: 'reading-questions',
        title: '问题',
        questionsTemplate: {
          questions: [
            {
              question: '双钻流程还适用吗？',
              answered: { answer: '适用，只是每个阶段都变短了。' },
            },
          ],
        },
      },
    ],
  },
}).sections;

/** Returns the summary of a record that can't be edited. This summary has only one sentence. */
export const plainSections = ({ id, summary = '' }: Moment): SummarySection[] => [
  {
    id: `reading-${id}`,
    title: '正文',
    needs_review: false,
    origin: 'generated',
    template_json: {},
    kind: 'full_content',
    content: '',
    groups: [{ title: '概述', items: [{ text: summary, kind: 'normal', sources: [] }] }],
  },
];
