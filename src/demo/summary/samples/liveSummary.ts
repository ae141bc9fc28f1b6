/*
 * Builds one fixed live summary and returns it with the speaker's references rewritten to a chosen
 * name. The block helpers store each text together with an identity record that says where the
 * speaker's name stands in it. `liveSummaryFor` passes this unchanging sample, a speaker map for
 * the chosen name and the shared run ID to `rewriteLiveSummarySpeakers`, so every call starts
 * again from the first name and not from the result of an earlier call.
 */
import {
  emptyLiveSummary,
  type LiveSummaryBlock,
  type LiveSummaryModel,
} from '#models/liveSummary/model.ts';
import { rewriteLiveSummarySpeakers } from '#models/liveSummary/speakers.ts';
import {
  firstMention,
  firstName,
  jsonMentionAt,
  mentionText,
  runId,
  type SampleName,
  speakerMapOf,
} from './speaker.ts';

type BlockType = LiveSummaryBlock['block_type'];

/**
 * `more` is spread last, so it can add content and an identity, and could also replace the empty
 * `segment_ids`.
 */
const block = (
  block_id: string,
  block_type: BlockType,
  markdown: string,
  more: Partial<LiveSummaryBlock> = {},
): LiveSummaryBlock => ({ block_id, block_type, markdown, segment_ids: [], ...more });

/**
 * Blocks spread this base into their identity and then overwrite only the mention lists that apply
 * to them. Its `run_id` is the same constant that `liveSummaryFor` passes to the rewrite.
 */
const noMentions = {
  run_id: runId,
  names: {},
  markdown_mentions: [],
  content_mentions: [],
  json_mentions: [],
};

/** Creates a block with JSON content. The string at the JSON pointer `speakerAt` begins with the speaker's name. */
function jsonBlock(
  block_id: string,
  block_type: BlockType,
  markdown: string,
  speakerAt: string,
  value: object,
): LiveSummaryBlock {
  // The block and its identity must hold the same string, because the mention points into it. For
  // example, `/rows/0/0` leads to the first cell of the first row, whose text starts with the name
  // at offset 0.
  const content = JSON.stringify(value);
  return block(block_id, block_type, markdown, {
    content_format: 'json',
    content,
    identity: { ...noMentions, markdown, content, json_mentions: [jsonMentionAt(speakerAt)] },
  });
}

/** One block of each kind that a live summary can contain. */
const blocks: LiveSummaryBlock[] = [
  block('title', 'title', `${firstName}和陈默守到最后一盏灯熄灭，只为周三的那次上线`),
  block('heading-basic', 'section_heading', '普通要点'),
  block('point-basic', 'point', mentionText, {
    content_format: 'text',
    content: mentionText,
    identity: {
      ...noMentions,
      markdown: mentionText,
      markdown_mentions: [firstMention],
      content: mentionText,
      content_mentions: [firstMention],
    },
  }),
  block('heading-detail', 'section_heading', '多行标签型要点（截图中的形式）'),
  block(
    'point-detail',
    'point',
    [
      '**起因：** 周一的压测里，付款页面偶尔要等八秒。',
      '**发现：** 值班同学翻日志时，看见连接池早早就满了。',
      '**分歧：** 有人想推迟上线，有人想先放给一小部分用户。',
      '**转折：** 扩容之后再压一遍，等待降到了半秒以内。',
      '**决定：** 周三照常上线，先开放给十分之一的用户。',
      '**余音：** 大家约好，周五一起把这次的经过写下来。',
    ].join('\n\n'),
  ),
  block('heading-table', 'section_heading', '表格'),
  jsonBlock(
    'table',
    'table',
    '| 方案 | 优势 | 风险 |\n| --- | --- | --- |\n| 直接交付 | 速度快 | 验证不足 |',
    '/rows/0/0',
    {
      caption: '方案对比',
      headers: ['方案', '优势', '风险'],
      rows: [
        [`${firstName}的直接交付`, '速度快', '验证不足'],
        ['灰度发布', '风险可控', '周期较长'],
      ],
    },
  ),
  block('heading-cards', 'section_heading', '卡片组'),
  jsonBlock('cards', 'card_grid', '## 各模块进展', '/cards/0/items/0', {
    label: '各模块进展',
    cards: [
      { title: '实时转写', items: [`${firstName}接好了新模型`, '延迟低于一秒'] },
      { title: '会中纪要', items: ['要点随说随写', '表格可以直接读'] },
      { title: '会后总结', items: ['十八类内容齐全', '待办可以勾选'] },
      { title: '客户端更新', items: ['安装包已签名', '支持静默更新'] },
      { title: '发布验收', items: ['清单剩两项', '周二晚上收尾'] },
    ],
  }),
  block('heading-timeline', 'section_heading', '时间轴'),
  jsonBlock('timeline', 'timeline', '周一联调，周三验收，周五发布。', '/nodes/0/description', {
    label: '发布计划',
    nodes: [
      { label: '周一', description: `${firstName}带着各端联调` },
      { label: '周三', description: '逐项验收' },
      { label: '周五', description: '正式发布' },
    ],
  }),
];

/**
 * The empty summary is spread first, so that `revision` and `blocks` replace its values and all
 * other fields keep theirs.
 */
const sample: LiveSummaryModel = {
  ...emptyLiveSummary,
  revision: 1,
  blocks,
};

/** Returns the live summary with the speaker's current name. */
export const liveSummaryFor = (name: SampleName): LiveSummaryModel =>
  rewriteLiveSummarySpeakers(sample, speakerMapOf(name), runId);
