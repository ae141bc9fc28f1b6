/*
 * Generates the transcript and the Markdown of a live share from nothing but a segment count, so
 * equal counts give equal texts.
 */
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';

const speakers = ['林悦', '陈默'] as const;
/**
 * Segments follow each other without gaps: the one with index 2 starts at 2 * 5000 = 10000 ms, and
 * the next one at 15000 ms.
 */
const segmentMs = 5000;

/** Returns the transcript of a running recording with `count` segments. */
export const liveShareTranscript = (count: number): EditableTranscript => ({
  run_id: '',
  moment_id: '0',
  revision: count,
  etag: '',
  user_edited: false,
  segments: Array.from({ length: count }, (_, index) => ({
    segment_id: `shared-${index}`,
    text: `第 ${index + 1} 条发言：实时分享的原文持续更新，向上阅读时保留当前位置。`,
    speaker_display_name: speakers[index % 2],
    start_ms: index * segmentMs,
    duration_ms: segmentMs,
    origin: 'generated',
  })),
});

export const liveShareMarkdown = (count: number): string =>
  [
    '# 实时分享体验',
    '## 阅读进展',
    `- **原文**：已收到 ${count} 条发言。\n- **跟随**：新内容到达时保持最新一句可见。`,
    '## 交互约定',
    '- 向上翻看时暂停跟随。\n- 点击「回到最新」继续实时阅读。',
  ].join('\n\n');
