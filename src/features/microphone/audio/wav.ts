const headerSize = 44;
const bytesPerSample = 2;

function wavHeader(dataSize: number, sampleRate: number, channels: number): ArrayBuffer {
  const header = new ArrayBuffer(headerSize);
  const view = new DataView(header);
  const writeText = (offset: number, text: string) =>
    [...text].forEach((letter, index) => view.setUint8(offset + index, letter.charCodeAt(0)));
  const frameSize = channels * bytesPerSample;
  writeText(0, 'RIFF');
  view.setUint32(4, headerSize - 8 + dataSize, true);
  writeText(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, channels, true);
  view.setUint32(24, sampleRate, true);
  view.setUint32(28, sampleRate * frameSize, true);
  view.setUint16(32, frameSize, true);
  view.setUint16(34, bytesPerSample * 8, true);
  writeText(36, 'data');
  view.setUint32(40, dataSize, true);
  return header;
}

const sizeOf = (chunk: BlobPart): number => {
  if (typeof chunk === 'string') throw new TypeError('PCM is no text');
  return chunk instanceof Blob ? chunk.size : chunk.byteLength;
};

/** Little-endian 16-bit PCM as a WAV file. Chunks may be blobs: hours of sound need not be held in memory. */
export function encodePcmWav(chunks: BlobPart[], sampleRate: number, channels = 1): Blob {
  const dataSize = chunks.reduce((size, chunk) => size + sizeOf(chunk), 0);
  return new Blob([wavHeader(dataSize, sampleRate, channels), ...chunks], { type: 'audio/wav' });
}

/** The sound of a file that `encodePcmWav` has written in one channel; nothing for any other file. */
export async function readPcmWav(
  file: Blob,
): Promise<{ pcm: Blob; sampleRate: number } | undefined> {
  if (file.size <= headerSize) return undefined;
  const header = await file.slice(0, headerSize).arrayBuffer();
  const sampleRate = new DataView(header).getUint32(24, true);
  const expected = new Uint8Array(wavHeader(file.size - headerSize, sampleRate, 1));
  const isOurs = new Uint8Array(header).every((byte, index) => byte === expected[index]);
  return isOurs ? { pcm: file.slice(headerSize), sampleRate } : undefined;
}

const bytesPerRead = 1152 * bytesPerSample * 256;

/** Reads 16-bit samples a stretch at a time. */
export async function* readSamples(pcm: Blob): AsyncGenerator<Int16Array> {
  const end = pcm.size - (pcm.size % bytesPerSample);
  for (let start = 0; start < end; start += bytesPerRead)
    yield new Int16Array(await pcm.slice(start, Math.min(start + bytesPerRead, end)).arrayBuffer());
}
