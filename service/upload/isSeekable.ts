import { baseMimeType } from '#base/baseMimeType.ts';

/** The index of a WebM file, of which its beginning tells. */
const cues = Buffer.from('1c53bb6b', 'hex');

/**
 * Whether players can jump in a recording. Browsers write what they hear at once, without its length and an index: WebM
 * without one, MP4 in fragments, of which some players play only the first. Its beginning shows that.
 */
export function isSeekable(beginning: Buffer, mimeType: string): boolean {
  const type = baseMimeType(mimeType);
  if (type === 'audio/webm') return beginning.includes(cues);
  return type !== 'audio/mp4' || !beginning.includes('mvex');
}
