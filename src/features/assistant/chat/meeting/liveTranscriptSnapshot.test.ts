/*
 * Checks which speech gets into the snapshot text, in which order, and what is cut when there is
 * too much of it.
 */
import { expect, test } from 'vitest';
import type { WorkspaceRecording } from '#features/projects/workspaceMeetingStore.ts';
import { liveTranscriptSnapshot } from './liveTranscriptSnapshot.ts';

const segment = (text: string, start_ms = 0) => ({ id: text, text, start_ms, translations: [] });

const recording = (...texts: string[]): WorkspaceRecording => ({
  key: 'r',
  startedAt: 0,
  elapsed: 90,
  phase: 'live',
  segments: texts.map((text) => segment(text)),
});

/**
 * The heading is the first line and the JSON the second. Line breaks inside the speech are escaped
 * in JSON, so the split can't cut it.
 */
const quoted = (from: WorkspaceRecording) =>
  JSON.parse(liveTranscriptSnapshot(from)!.split('\n')[1]!);

test('returns undefined if nobody has spoken', () => {
  expect(liveTranscriptSnapshot({ ...recording(' '), partial: segment(' ') })).toBeUndefined();
});

test('puts unfinished speech last and marks it as provisional', () => {
  const { segments, truncated } = quoted({ ...recording('Hello'), partial: segment('and wel') });
  expect(truncated).toBe(false);
  expect(
    segments.map(({ text, provisional }: Record<string, unknown>) => [text, provisional]),
  ).toEqual([
    ['Hello', false],
    ['and wel', true],
  ]);
});

test('keeps the newest text of a long recording', () => {
  // Room is given out from the end: 24,000 - 3 - 20,000 leaves 3,997 characters for the oldest
  // segment.
  const { segments, truncated } = quoted(recording('a'.repeat(10_000), 'b'.repeat(20_000), 'end'));
  expect(truncated).toBe(true);
  expect(segments.map(({ text }: { text: string }) => [text[0], text.length])).toEqual([
    ['a', 3997],
    ['b', 20_000],
    ['e', 3],
  ]);
});
