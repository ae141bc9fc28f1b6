const bitRate = 64;
/** The number of samples in an MP3 frame. */
const blockLength = 1152;
/** The encoder pauses after this time, because another recording may be running on the page. */
const longestTaskMs = 12;
const sampleRates = [8000, 11_025, 12_000, 16_000, 22_050, 24_000, 32_000, 44_100, 48_000];

/** Returns the MP3 sample rate that is nearest. If two are equally near, returns the lower one. */
export const nearestMp3SampleRate = (sampleRate: number): number =>
  sampleRates.reduce((nearest, rate) =>
    Math.abs(rate - sampleRate) < Math.abs(nearest - sampleRate) ? rate : nearest,
  );

const nextTurn = () => new Promise((resolve) => setTimeout(resolve, 0));

/** Encodes samples as an MP3 file with one channel. The page stays responsive. */
export async function encodePcmMp3(
  samples: Iterable<Int16Array> | AsyncIterable<Int16Array>,
  sampleRate: number,
  signal?: AbortSignal,
): Promise<Blob> {
  const { Mp3Encoder } = await import('@breezystack/lamejs');
  const encoder = new Mp3Encoder(1, sampleRate, bitRate);
  const parts: Uint8Array<ArrayBuffer>[] = [];
  const storeBytes = (bytes: Uint8Array) => {
    if (bytes.length > 0) parts.push(Uint8Array.from(bytes));
  };
  let taskEnd = performance.now() + longestTaskMs;
  for await (const stretch of samples)
    for (let start = 0; start < stretch.length; start += blockLength) {
      signal?.throwIfAborted();
      storeBytes(encoder.encodeBuffer(stretch.subarray(start, start + blockLength)));
      if (performance.now() < taskEnd) continue;
      await nextTurn();
      taskEnd = performance.now() + longestTaskMs;
    }
  storeBytes(encoder.flush());
  if (parts.length === 0) throw new Error('MP3 encoder produced no audio');
  return new Blob(parts, { type: 'audio/mpeg' });
}

interface Sound {
  channels: Float32Array[];
  sampleRate: number;
}

/** Returns a part of the sound at another sample rate, with all channels mixed into one. */
export function resampleToPcm16(
  { channels, sampleRate }: Sound,
  targetRate: number,
  start: number,
  length: number,
): Int16Array {
  const last = channels[0]!.length - 1;
  return Int16Array.from({ length }, (_, index) => {
    const position = ((start + index) * sampleRate) / targetRate;
    const before = Math.min(Math.floor(position), last);
    const after = Math.min(before + 1, last);
    let sum = 0;
    for (const samples of channels)
      sum += samples[before]! + (samples[after]! - samples[before]!) * (position - before);
    const value = Math.min(1, Math.max(-1, sum / channels.length));
    return value * (value < 0 ? 0x8000 : 0x7fff);
  });
}

export async function encodeMp3(
  channels: Float32Array[],
  sampleRate: number,
  signal?: AbortSignal,
): Promise<Blob> {
  const length = channels[0]?.length ?? 0;
  if (length === 0 || channels.some((channel) => channel.length !== length))
    throw new Error('Audio PCM data is empty or inconsistent');
  if (!Number.isFinite(sampleRate) || sampleRate <= 0)
    throw new Error('Audio sample rate is invalid');
  signal?.throwIfAborted();

  const targetRate = nearestMp3SampleRate(sampleRate);
  const targetLength = Math.max(1, Math.round((length * targetRate) / sampleRate));
  function* blocks() {
    for (let start = 0; start < targetLength; start += blockLength) {
      const blockEnd = Math.min(blockLength, targetLength - start);
      yield resampleToPcm16({ channels, sampleRate }, targetRate, start, blockEnd);
    }
  }
  return encodePcmMp3(blocks(), targetRate, signal);
}
