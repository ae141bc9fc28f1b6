import { baseMimeType } from '#base/baseMimeType.ts';

/** The bytes that mark the index of a WebM file. If there is an index, they also occur at the beginning of the file. */
const cues = Buffer.from('1c53bb6b', 'hex');

/** Whether players can seek in a recording. The files that browsers record lack the index for this. */
export function isSeekable(beginning: Buffer, mimeType: string): boolean {
  const type = baseMimeType(mimeType);
  if (type === 'audio/webm') return beginning.includes(cues);
  return type !== 'audio/mp4' || !beginning.includes('mvex');
}
