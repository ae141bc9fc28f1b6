import { t } from '#texts/texts.ts';
import { twoDigits } from '#texts/twoDigits.ts';
import { wallClockParts } from '#texts/wallClockParts.ts';
import { baseMimeType } from '#base/baseMimeType.ts';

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

/**
 * A file is called by when it began, which is its place among others: "recording-20260314-090500". What goes on in another
 * time zone keeps to that of its beginning.
 */
export function recordingFileName(time: Date, timeZone?: string): string {
  const { year, month, day, hour, minute } = wallClockParts(time, timeZone)!;
  const date = [year, month, day].map(twoDigits).join('');
  const clock = [hour, minute, time.getSeconds()].map(twoDigits).join('');
  return `${t('recorder.fileNamePrefix')}-${date}-${clock}`;
}
