import { wavHeader, wavHeaderBytes } from '#base/wavHeader.ts';

const bytesPerSample = 2;

const sizeOf = (chunk: BlobPart): number => {
  if (typeof chunk === 'string') throw new TypeError('PCM data must be binary');
  return chunk instanceof Blob ? chunk.size : chunk.byteLength;
};

/**
 * Creates a WAV file from 16-bit PCM, little-endian. Chunks may be blobs, so that hours of sound don't have to fit into
 * memory.
 */
export function encodePcmWav(chunks: BlobPart[], sampleRate: number, channels = 1): Blob {
  const dataSize = chunks.reduce((size, chunk) => size + sizeOf(chunk), 0);
  return new Blob([wavHeader(dataSize, { sampleRate, channels }), ...chunks], {
    type: 'audio/wav',
  });
}

/**
 * Returns the sound of a file that `encodePcmWav` has written with one channel. Returns undefined for any other file.
 */
export async function readPcmWav(
  file: Blob,
): Promise<{ pcm: Blob; sampleRate: number } | undefined> {
  if (file.size <= wavHeaderBytes) return undefined;
  const header = await file.slice(0, wavHeaderBytes).arrayBuffer();
  const sampleRate = new DataView(header).getUint32(24, true);
  const expected = wavHeader(file.size - wavHeaderBytes, { sampleRate });
  const isOurs = new Uint8Array(header).every((byte, index) => byte === expected[index]);
  return isOurs ? { pcm: file.slice(wavHeaderBytes), sampleRate } : undefined;
}

const bytesPerRead = 1152 * bytesPerSample * 256;

/** Reads 16-bit samples in small steps. */
export async function* readSamples(pcm: Blob): AsyncGenerator<Int16Array> {
  const end = pcm.size - (pcm.size % bytesPerSample);
  for (let start = 0; start < end; start += bytesPerRead)
    yield new Int16Array(await pcm.slice(start, Math.min(start + bytesPerRead, end)).arrayBuffer());
}
