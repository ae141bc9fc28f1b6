import { formatDateTime } from '#texts/dates.ts';
import { textsOfLoadedLanguages } from '#texts/texts.ts';

const unnamed = new Set(['', '未命名', '未命名记录', '未命名录音', '录音', '实时记录']);

const recordingPrefixes = [
  '录音 · ',
  'Recording · ',
  '録音 · ',
  '녹음 · ',
  'Grabación · ',
  'Enregistrement · ',
  '实时记录 · ',
];

/** Whether a client gave the title before the moment had one, such as "Recording · 09:05". */
export function isPlaceholderTitle(title: string): boolean {
  const trimmed = title.trim();
  if (unnamed.has(trimmed)) return true;
  const time = /\d{2}:\d{2}$/.exec(trimmed);
  if (!time) return false;
  const prefix = trimmed.slice(0, time.index);
  return (
    recordingPrefixes.includes(prefix) ||
    textsOfLoadedLanguages('recorder.momentTitlePrefix').includes(prefix)
  );
}

/** What a moment is called in every list: its own title, that of its summary, or its date. */
export function momentDisplayTitle(
  id: number,
  title: string,
  summaryTitles: Record<number, string>,
  date?: string,
): string {
  const own = title.trim();
  if (!isPlaceholderTitle(own)) return own;
  return summaryTitles[id]?.trim() || own || formatDateTime(date);
}
