/**
 * Builds the 44 bytes that stand before the samples in a WAV file. Numbers are written in
 * little-endian order, as RIFF requires.
 */
export const wavHeaderBytes = 44;

interface PcmFormat {
  sampleRate: number;
  bytesPerSample?: number;
  channels?: number;
}

/** Returns the header of a WAV file with uncompressed sound. */
export function wavHeader(
  soundBytes: number,
  { sampleRate, bytesPerSample = 2, channels = 1 }: PcmFormat,
): Uint8Array<ArrayBuffer> {
  const header = new Uint8Array(wavHeaderBytes);
  const view = new DataView(header.buffer);
  const writeText = (offset: number, text: string) =>
    [...text].forEach((letter, index) => view.setUint8(offset + index, letter.charCodeAt(0)));
  const frameSize = channels * bytesPerSample;
  writeText(0, 'RIFF');
  // Counts what follows the first eight bytes. For 1000 bytes of sound that is 36 + 1000 = 1036.
  view.setUint32(4, wavHeaderBytes - 8 + soundBytes, true);
  writeText(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, channels, true);
  view.setUint32(24, sampleRate, true);
  // Bytes per second: 16,000 mono samples of two bytes give 32,000.
  view.setUint32(28, sampleRate * frameSize, true);
  view.setUint16(32, frameSize, true);
  view.setUint16(34, bytesPerSample * 8, true);
  writeText(36, 'data');
  view.setUint32(40, soundBytes, true);
  return header;
}
