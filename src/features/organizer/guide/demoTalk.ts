/*
 * Supplies the fixed transcript and summary that the guide's broadcast console displays. Two
 * helpers fill in the repeated fields, and the ids they build tie the halves together: each
 * summary block names the transcript line it is based on.
 */
import type { LiveContent } from '#models/live/liveContent.ts';
import { emptyLiveSummary, type LiveSummaryBlock, paragraphs } from '#models/liveSummary/model.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

const line = (
  number: number,
  speaker: string,
  key: string,
  text: string,
): LiveTranscriptSegment => ({
  id: `demo-seg-${number}`,
  segment_id: `demo-seg-${number}`,
  text,
  translations: [],
  start_ms: (number - 1) * 24_000,
  duration_ms: 21_000,
  speaker,
  speaker_subject: key === 'demo-host' ? 'self' : 'other',
  speaker_key: key,
});

/**
 * `lineNumber` must be the number of a line in the transcript, as the segment id is built from it
 * without a check.
 */
const block = (
  name: string,
  block_type: LiveSummaryBlock['block_type'],
  lineNumber: number,
  markdown: string,
): LiveSummaryBlock => ({
  block_id: `demo-${name}`,
  block_type,
  markdown,
  segment_ids: [`demo-seg-${lineNumber}`],
});

/**
 * These texts appear in the summary's markdown and again in its blocks, so sharing them keeps the
 * two the same.
 */
const title = '本周产品计划';
const progress = '转写链路已经跑通，从录音到文字一路稳定。';
const feedback = '试点学校反馈良好，老师希望会后能更快拿到纪要。';
const next = '周五前完成说话人识别和长会议的稳定性检查。';

/** The transcript and the summary of the sample session. */
export const demoTalk: LiveContent = {
  segments: [
    line(1, '林晓', 'demo-host', '大家好，我们来过一下这周的计划，先说说转写这条线。'),
    line(
      2,
      '周宁',
      'demo-engineer',
      '转写已经整条跑通了，接下来要检查说话人识别和长会议的稳定性。',
    ),
    line(3, '陈屿', 'demo-partner', '试点学校这周用了三次，老师们希望会后能更快拿到纪要。'),
    line(4, '林晓', 'demo-host', '好，那我们周五之前把这两项检查做完，再给学校一个答复。'),
  ],
  summary: {
    ...emptyLiveSummary,
    markdown: paragraphs([`# ${title}`, progress, feedback, next]),
    revision: 1,
    blocks: [
      block('title', 'title', 1, `# ${title}`),
      block('progress-heading', 'section_heading', 1, '## 进展'),
      block('progress', 'point', 2, progress),
      block('feedback-heading', 'section_heading', 3, '## 反馈'),
      block('feedback', 'point', 3, feedback),
      block('next-heading', 'section_heading', 4, '## 下一步'),
      block('next', 'point', 4, next),
    ],
  },
};
