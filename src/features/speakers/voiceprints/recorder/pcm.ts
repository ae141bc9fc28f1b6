/** In Hz. The service requires this sample rate. */
export const voiceSampleRate = 16_000;

/** Recorded voice sample: mono, with 16 bits per sample, little-endian. */
export interface VoiceprintPcmSample {
  pcm: Uint8Array<ArrayBuffer>;
  sample_rate: number;
  duration_sec: number;
}

function interpolate(samples: Float32Array, length: number, step: number): Float32Array {
  const last = samples.length - 1;
  return Float32Array.from({ length }, (_, index) => {
    const position = index * step;
    const left = Math.floor(position);
    // The last results can lie beyond the last sample, which is then repeated. Doubling the rate
    // of two samples gives position 1.5 for index 3, where `left` and `right` are both 1.
    const right = Math.min(left + 1, last);
    return samples[left]! + (samples[right]! - samples[left]!) * (position - left);
  });
}

/** Reduces the sample rate by averaging neighbouring samples, which avoids aliasing. */
function average(samples: Float32Array, length: number, step: number): Float32Array {
  return Float32Array.from({ length }, (_, index) => {
    const start = index * step;
    const end = Math.min(start + step, samples.length);
    let sum = 0;
    let total = 0;
    for (let each = Math.floor(start); each < end; each += 1) {
      // The weight is the part of this sample that lies between `start` and `end`. With a step of
      // 1.5, the second result covers 1.5 to 3: half of sample 1 and all of sample 2.
      const weight = Math.min(end, each + 1) - Math.max(start, each);
      sum += samples[each]! * weight;
      total += weight;
    }
    return total > 0 ? sum / total : 0;
  });
}

export function resamplePcm(samples: Float32Array, fromRate: number, toRate: number): Float32Array {
  if (![fromRate, toRate].every((rate) => Number.isFinite(rate) && rate > 0))
    throw new Error('Invalid PCM sample rate');
  // The caller gets its own array back here, not a copy.
  if (samples.length === 0 || fromRate === toRate) return samples;
  // A remainder too short for a full result is dropped: 5 samples at 48 kHz give 1 sample at 16
  // kHz.
  const length = Math.floor((samples.length * toRate) / fromRate);
  const step = fromRate / toRate;
  return (step < 1 ? interpolate : average)(samples, length, step);
}

export function toPcm16(samples: Float32Array, rate: number): Uint8Array<ArrayBuffer> {
  const words = Int16Array.from(resamplePcm(samples, rate, voiceSampleRate), (sample) => {
    const value = Math.max(-1, Math.min(1, sample));
    // The 16-bit range has one more negative value, so -1 becomes -32,768 but 1 becomes 32,767.
    return Math.round(value * (value < 0 ? 32_768 : 32_767));
  });
  return new Uint8Array(words.buffer);
}
