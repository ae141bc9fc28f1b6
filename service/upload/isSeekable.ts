import { baseMimeType } from '#base/baseMimeType.ts';

/** Begins the index of a WebM file. */
const cues = Buffer.from('1c53bb6b', 'hex');

/**
 * Whether players can jump in a recording. Browsers write what they hear at once, without its length and an index: WebM
 * with nothing at its end, MP4 in fragments, of which some players play only the first.
 */
export function isSeekable(file: Buffer, mimeType: string): boolean {
  const type = baseMimeType(mimeType);
  if (type === 'audio/webm') return file.includes(cues);
  return type !== 'audio/mp4' || !file.includes('mvex');
}
