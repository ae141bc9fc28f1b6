import { afterDay } from '#i18n/afterDay.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { type Section, section, sourceOf } from './section.ts';

const lengths: Partial<Record<DetailLevel, number>> = {
  [DetailLevel.CONCISE]: 2,
  [DetailLevel.DETAILED]: 8,
};

/** Returns a line of a note without its Markdown marks, such as those of headings, quotations, lists and tables. */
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

/** Returns the first line of a transcript. It introduces the moment until the user writes a better text. */
export const firstWords = (segments: TranscriptSegment[]): string =>
  firstLine(segments.find(({ text }) => text.trim())?.text ?? '');

/**
 * Whether a line contains no text of its own, such as an empty list entry, the frame of a table or the mark of a code
 * block.
 */
export const saysNothing = (line: string) =>
  /^(```.*|\|[\s|:-]+\|)$/.test(line) || withoutMark(line) === '';

/** Returns a summary that consists of lines from the conversation, because there is no language model. */
export function summarize(
  segments: TranscriptSegment[],
  files: string[],
  level: DetailLevel,
): Section[] {
  const seenTexts = new Set<string>();
  const lines = segments.filter(
    ({ text }) => !saysNothing(text) && !seenTexts.has(text) && seenTexts.add(text),
  );
  const pick = (words: RegExp) =>
    lines.filter(({ text }) => words.test(text)).slice(0, lengths[level] ?? 4);
  const promised = pick(/\bI(?: will|['’]ll)\b/);
  const questionLines = pick(/[?？]$/);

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
    // The id depends on the line, so that a task keeps its id in a new summary.
    taskId: `task-${line.segmentId}`,
    title: withoutMark(line.text),
    assigneeSpeaker: line.speaker,
    sources: [sourceOf(line)],
  }));
  const questions = questionLines.map((line) => ({
    question: withoutMark(line.text),
    resolution: { case: 'open' as const, value: true },
    sources: [sourceOf(line)],
  }));
  // The client names sections without a title by their kind, in the language of the reader.
  return [
    ...(notes.length > 0 ? [section('', 'fullContentTemplate', { sections: notes })] : []),
    ...(tasks.length > 0 ? [section('', 'todoTemplate', { tasks })] : []),
    ...(questions.length > 0 ? [section('', 'questionsTemplate', { questions })] : []),
  ];
}
