import { t } from '#texts/texts.ts';
import { twoDigits } from '#texts/twoDigits.ts';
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

/** A file is called by when it began, which is its place among others: "recording-20260314-090500". */
export function recordingFileName(time: Date): string {
  const date = [time.getFullYear(), time.getMonth() + 1, time.getDate()].map(twoDigits).join('');
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join('');
  return `${t('recorder.fileNamePrefix')}-${date}-${clock}`;
}
