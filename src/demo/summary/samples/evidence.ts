/*
 * Provides sample conversations and the summaries that cite them. A summary takes its segment ids
 * from the conversation lines themselves, so its references keep pointing at existing segments
 * when a line changes. The payment example exists in two forms with the same title, branches and
 * sources: a live block, which carries its branches as JSON and refers to sources by index, and a
 * final document, which holds each source inside its item.
 */
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import type { EvidenceSource, SummaryDocument } from '#models/summary/records.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/**
 * The id and the segment id are the same value, so a reference taken from either one finds the
 * line.
 */
const line = (
  segment_id: string,
  speaker: string,
  start_ms: number,
  text: string,
): LiveTranscriptSegment => ({
  id: segment_id,
  segment_id,
  speaker,
  start_ms,
  text,
  translations: [],
});

/**
 * Two paragraphs separated by a blank line. `longEvidence` joins three copies in the same way,
 * which makes one speech of six paragraphs.
 */
const longWords = [
  '我们再确认一次，周三上线的前提是每一条结论都能找到依据。纪要里写了什么，原文里就要能看到是谁、在什么时候说的。',
  '另外，长原文在电脑和手机上都要读得下去：先看到开头，想看全文再展开，回来的时候还停在刚才的位置。',
].join('\n\n');

/** Evidence for a point of a summary: a very long speech and a short one. */
export const longEvidence: readonly LiveTranscriptSegment[] = [
  line('evidence-demo-1', '林悦', 94_000, Array.from({ length: 3 }, () => longWords).join('\n\n')),
  line('evidence-demo-2', '陈默', 112_000, '我会在周二晚上之前核对完全部验收结果。'),
];

/**
 * The ids come from both evidence lines, so this point cites the long speech and the short one
 * together.
 */
export const longEvidencePoint: LiveSummaryBlock = {
  block_id: 'evidence-demo-point',
  block_type: 'point',
  markdown: '周三上线前完成阅读体验验收，核对长原文与引用定位。',
  segment_ids: longEvidence.map(({ id }) => id),
};

/** A sample conversation about the causes of a payment timeout. */
export const causalLines: readonly LiveTranscriptSegment[] = [
  line(
    'demo-payment-timeout-transport',
    '接口同学',
    22_000,
    '升级依赖以后，连接池的上限掉到了 8，多出来的请求都在排队。',
  ),
  line(
    'demo-payment-timeout-breaker',
    '值班同学',
    51_000,
    '压测确认了，熔断阈值设得太高，上游异常的时候连接一直被占着。',
  ),
  line(
    'demo-payment-timeout-retry',
    '接口同学',
    83_000,
    '我怀疑客户端重试又把队列撑大了，不过还缺请求链路的数据。',
  ),
];

const title = '付款接口为什么超时？';

/**
 * The order must match `causalLines`, because a branch finds its source by position: the branch at
 * index 2, about retries, cites the third line. A branch without a line at the same position would
 * have no source, and the `!` in `causalDocument` would keep the compiler from noticing it.
 */
const branches = [
  { text: '**连接池配置**：上限降到 8，超量请求在队列中等待。', status: 'confirmed_cause' },
  { text: '**熔断阈值**：阈值过高，异常上游持续占用连接。', status: 'confirmed_cause' },
  { text: '**重试放大**：客户端重试可能加剧排队，等待链路数据验证。', status: 'hypothesis' },
] as const;

/**
 * Turns each line into a source that both forms of the summary share. Every source lasts 8
 * seconds, so the line that starts at 51000 ms covers the time up to 59000 ms. A missing speaker
 * becomes an empty string and a missing start becomes 0. `satisfies` checks the shape while the
 * literal types are kept.
 */
const causalSources = causalLines.map(({ id, text, speaker = '', start_ms = 0 }) => ({
  text,
  speaker,
  locator: { kind: 'transcript', segment_id: id, start_ms, duration_ms: 8000 } as const,
})) satisfies EvidenceSource[];

/** The causes of the payment timeout, as a block of a live summary. */
export const causalBlock: LiveSummaryBlock = {
  block_id: 'live-payment-timeout',
  block_type: 'causal_analysis',
  content_format: 'json',
  content: JSON.stringify({
    title,
    branches: branches.map((branch, index) => ({ ...branch, source_indices: [index] })),
  }),
  markdown: `### ${title}\n\n${branches.map(({ text }) => `- ${text}`).join('\n')}`,
  segment_ids: causalLines.map(({ id }) => id),
  causal_sources: causalSources,
};

/** The causes of the payment timeout, as a section of a final summary. */
export const causalDocument: SummaryDocument = {
  document_id: 'demo-summary-fishbone',
  revision: 1,
  title: '',
  language: '',
  sections: [
    {
      id: 'payment-timeout',
      title: '因果分析示例',
      origin: 'generated',
      needs_review: false,
      template_json: {},
      kind: 'full_content',
      content: '',
      groups: [
        {
          title,
          presentation: 'causal_analysis',
          items: branches.map(({ text, status }, index) => ({
            text,
            kind: 'normal',
            causal_status: status,
            sources: [causalSources[index]!],
          })),
        },
      ],
    },
  ],
};
