import { readDate } from '#i18n/dateValue.ts';
import { t } from '#i18n/texts.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';

const minute = 60_000;

/**
 * Returns a file name with the time at which the file began, such as "recording-20260314-090500". All files of a
 * recording use the same time zone offset, so that they stay in order.
 */
export function recordingFileName(
  time: Date,
  { occurredAt, timeZone }: Partial<Pick<RecordingIdentity, 'occurredAt' | 'timeZone'>> = {},
): string {
  const beginning = readDate(occurredAt) ?? time;
  const wall = wallClockParts(beginning, timeZone)!;
  const shown = Date.UTC(wall.year, wall.month - 1, wall.day, wall.hour, wall.minute);
  const ahead = shown - Math.floor(beginning.getTime() / minute) * minute;
  const [date, clock] = new Date(time.getTime() + ahead)
    .toISOString()
    .replaceAll(/[-:]/g, '')
    .split(/[T.]/);
  return `${t('recorder.fileNamePrefix')}-${date}-${clock}`;
}
