/** Begins the index of a WebM file. */
const cues = Buffer.from('1c53bb6b', 'hex');

/** Whether players can jump in a recording. Browsers write WebM as they hear it, without its length and an index. */
export const isIndexed = (file: Buffer, mimeType: string) =>
  !mimeType.toLowerCase().startsWith('audio/webm') || file.includes(cues);
