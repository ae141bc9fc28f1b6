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

/** Whether a client has set the title as a placeholder, such as "Recording · 09:05". */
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

/** Returns the name of a moment: its title, or the title of its summary if the moment only has a placeholder. */
export function nameOfMoment(title: string, summaryTitle = ''): string {
  const own = title.trim();
  return isPlaceholderTitle(own) ? summaryTitle.trim() || own : own;
}

/** Returns the name of a moment in lists. A moment without a name is listed by its date. */
export function momentDisplayTitle(
  id: number,
  title: string,
  summaryTitles: Record<number, string>,
  date?: string,
): string {
  return nameOfMoment(title, summaryTitles[id]) || formatDateTime(date);
}
