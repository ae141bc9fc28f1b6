import { baseMimeType } from '#base/baseMimeType.ts';

/** Whether a recording is already AAC. Every device plays AAC, so the file is uploaded without conversion. */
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
