import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { afterDay } from '#i18n/afterDay.ts';
import { type Section, section, sourceOf } from './section.ts';

const lengths: Partial<Record<DetailLevel, number>> = {
  [DetailLevel.CONCISE]: 2,
  [DetailLevel.DETAILED]: 8,
};

/** A line of a note without the marks that make it a heading, a quotation, an entry of a list or a row of a table. */
export function withoutMark(line: string): string {
  const [mark = ''] = /^(#{1,6}|>|[-*+]( \[[ xX]\])?|\d+[.)])(\s+|$)/.exec(line) ?? [];
  const words = line.slice(mark.length);
  return (/^\d/.test(mark) && afterDay.test(words) ? line : words).replace(
    /^\|(.+)\|$/,
    (_, cells: string) => cells.trim().replaceAll(/\s*\|\s*/g, ' · '),
  );
}

export const firstLine = (text: string): string =>
  withoutMark(text.trim().split('\n', 1)[0]!.trim());

/** What a moment says of itself, as long as nobody writes anything better. */
export const firstWords = (segments: TranscriptSegment[]): string =>
  firstLine(segments.find(({ text }) => text.trim())?.text ?? '');

/** What only frames a table or a piece of code says nothing, nor does an empty entry of a list. */
export const saysNothing = (line: string) =>
  /^(```.*|\|[\s|:-]+\|)$/.test(line) || withoutMark(line) === '';

/** A summary in the conversation's own words, since no language model writes here. */
export function summarize(
  segments: TranscriptSegment[],
  files: string[],
  level: DetailLevel,
): Section[] {
  const seen = new Set<string>();
  const lines = segments.filter(
    ({ text }) => !saysNothing(text) && !seen.has(text) && seen.add(text),
  );
  const pick = (words: RegExp) =>
    lines.filter(({ text }) => words.test(text)).slice(0, lengths[level] ?? 4);
  const promised = pick(/\bI(?: will|['’]ll)\b/);
  const asked = pick(/[?？]$/);

  const said = pick(/./).map((line) => ({
    text: withoutMark(line.text),
    sources: [sourceOf(line)],
  }));
  const names = files.map((text) => ({ text }));
  const notes = [
    { items: said },
    { title: 'The local service does not look into attachments', items: names },
  ].filter(({ items }) => items.length > 0);
  const tasks = promised.map((line) => ({
    // Of an earlier summary, an open page may still tick tasks.
    taskId: `task-${line.segmentId}`,
    title: withoutMark(line.text),
    assigneeSpeaker: line.speaker,
    sources: [sourceOf(line)],
  }));
  const questions = asked.map((line) => ({
    question: withoutMark(line.text),
    resolution: { case: 'open' as const, value: true },
    sources: [sourceOf(line)],
  }));
  // Without titles of their own, they are called by their kinds, in the language of who reads them.
  return [
    ...(notes.length > 0 ? [section('', 'fullContentTemplate', { sections: notes })] : []),
    ...(tasks.length > 0 ? [section('', 'todoTemplate', { tasks })] : []),
    ...(questions.length > 0 ? [section('', 'questionsTemplate', { questions })] : []),
  ];
}
