import { t } from '#i18n/texts.ts';
import { readDate } from '#i18n/dateValue.ts';
import { wallClockParts } from '#i18n/wallClockParts.ts';
import { baseMimeType } from '#base/baseMimeType.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';

/** Whether a recording is AAC already, which every device plays: then it is sent as it is. */
export function isIOSNativeAudioMime(mime: string): boolean {
  const type = baseMimeType(mime);
  if (type === 'audio/x-m4a' || type === 'audio/aac') return true;
  const codecs = /;\s*codecs\s*=\s*(?:"([^"]*)"|([^;]*))/i.exec(mime);
  return (
    type === 'audio/mp4' &&
    (codecs?.[1] ?? codecs?.[2] ?? '')
      .split(',')
      .some((codec) => codec.trim().toLowerCase().startsWith('mp4a'))
  );
}

const minute = 60_000;

/**
 * A file is called by when it began, which is its place among others: "recording-20260314-090500". What goes on keeps to
 * the clock on the wall at the beginning of the whole recording, in another time zone and in the night in which the
 * clocks are changed.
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
