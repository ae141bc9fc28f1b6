/*
 * Builds sample data for a recording of any length, so that the transcript, the summary and the
 * Markdown can be compared segment by segment. The transcript is made first, and the summary and
 * the Markdown are derived from its segments, in the same order. All the times rest on one fixed
 * segment length, which lets an id be worked out from a time without searching the transcript.
 */
import type { SummarySection } from '#models/summary/records.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/**
 * Both the start times and the lookup by time use this length. If the two used different values, a
 * time would lead to the wrong segment.
 */
const segmentMs = 1800;

/**
 * Places count from 0, while the number printed in the segment text counts from 1, so `long-4`
 * holds the text of paragraph 5.
 */
export const longSegmentId = (place: number): string => `long-${place}`;

/** Returns the id of the segment at a time in milliseconds. */
export const longSegmentAt = (time: number): string => longSegmentId(Math.floor(time / segmentMs));

/**
 * Speakers change every three segments and repeat after nine: indexes 0 to 2 give speaker 1, 3 to
 * 5 speaker 2, 6 to 8 speaker 3, and 9 speaker 1 again. The text length cycles over five segments,
 * so index 7 starts at 12600 ms and repeats its sentence three times. A count of 0 gives a
 * transcript without segments.
 */
export const longTranscript = (count: number): EditableTranscript => ({
  run_id: 'demo-long',
  revision: 1,
  etag: 'demo',
  user_edited: false,
  segments: Array.from({ length: count }, (_, index) => ({
    segment_id: longSegmentId(index),
    start_ms: index * segmentMs,
    duration_ms: segmentMs,
    origin: 'generated',
    speaker_display_name: `主讲人 ${(Math.floor(index / 3) % 3) + 1}`,
    text: `段落 ${index + 1}：${'长录音阅读应保持引用定位、时间跳转和完整文本。'.repeat((index % 5) + 1)}`,
  })),
});

/** Returns a summary that contains the text of every segment. */
export const longSummary = ({ segments }: EditableTranscript): SummarySection<'full_content'> => ({
  id: 'long-summary',
  title: '长纪要',
  kind: 'full_content',
  origin: 'generated',
  needs_review: false,
  template_json: {},
  content: '',
  groups: [
    {
      title: '讨论记录',
      items: segments.map(({ text }) => ({ text, kind: 'normal', sources: [] })),
    },
  ],
});

/**
 * Each segment becomes a heading with its id, followed by its text, so a place in the Markdown can
 * be matched to the transcript.
 */
export const longMarkdown = ({ segments }: EditableTranscript): string =>
  segments.map(({ segment_id, text }) => `## ${segment_id}\n\n${text}`).join('\n\n');

/** Returns one segment of the simulated live transcript. */
export const liveSegment = (place: number): LiveTranscriptSegment => ({
  id: `live-${place}`,
  segment_id: `live-${place}`,
  speaker: `主讲人 ${(place % 3) + 1}`,
  text: `第 ${place + 1} 段：${'模拟长会话的连续转写与历史阅读。'.repeat(4)}`,
  start_ms: place * segmentMs,
  translations: [],
});
