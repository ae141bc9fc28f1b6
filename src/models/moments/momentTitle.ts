import { formatDateTime } from '#i18n/dates.ts';
import { textsOfLoadedLanguages } from '#i18n/texts.ts';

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

/** The one name of a moment, wherever it is read: its own, or as long as it has none, that of its summary. */
export function nameOfMoment(title: string, summaryTitle = ''): string {
  const own = title.trim();
  return isPlaceholderTitle(own) ? summaryTitle.trim() || own : own;
}

/** What a moment is called in every list, where one without a name goes by its date. */
export function momentDisplayTitle(
  id: number,
  title: string,
  summaryTitles: Record<number, string>,
  date?: string,
): string {
  return nameOfMoment(title, summaryTitles[id]) || formatDateTime(date);
}
