/** A piece of speech without a pause. `isOver` is false while the person is still speaking. */
export interface SpeechSpan {
  startMs: number;
  endMs: number;
  isOver: boolean;
}

/** Louder sound counts as speech. The loudest possible sound is 1. */
const speechLevel = 0.01;
const pauseMs = 600;
const longestMs = 8000;

function loudness(samples: Int16Array) {
  const squares = samples.reduce((sum, sample) => sum + (sample / 32768) ** 2, 0);
  return Math.sqrt(squares / samples.length);
}

const wordMs = 400;

/** Returns as many words of a sentence as somebody can say in the given time. */
export const wordsOf = (sentence: string, { startMs, endMs }: SpeechSpan) =>
  sentence
    .split(' ')
    .slice(0, 1 + Math.floor((endMs - startMs) / wordMs))
    .join(' ');

/** Detects when somebody speaks, but not what they say. */
export class SpeechDetector {
  #speech;
  /** Where the previous samples ended. `Infinity` before the first samples, so that no gap is detected. */
  #lastEndMs = Infinity;

  /** `begun` is unfinished speech from before a restart of the service. */
  constructor(begun?: Omit<SpeechSpan, 'isOver'>) {
    this.#speech = begun;
  }

  /**
   * Takes the next 16-bit samples, which end at `endMs`. Returns the current speech while somebody speaks, and once
   * more when they have finished.
   */
  detect(pcm: Uint8Array, sampleRate: number, endMs: number): SpeechSpan | undefined {
    // Copy the bytes, because 16-bit samples can't begin at an odd offset in memory.
    const samples = new Int16Array(new Uint8Array(pcm).buffer, 0, pcm.length >> 1);
    const samplesStartMs = endMs - (samples.length * 1000) / sampleRate;
    // After missing sound, a new piece of speech begins.
    const isAfterGap = samplesStartMs - this.#lastEndMs >= pauseMs;
    this.#lastEndMs = endMs;
    const last = isAfterGap ? this.end() : undefined;
    if (loudness(samples) >= speechLevel) {
      this.#speech ??= { startMs: samplesStartMs, endMs };
      this.#speech.endMs = endMs;
    }
    if (last || !this.#speech) return last;
    const { startMs, endMs: spokenUntil } = this.#speech;
    const isOver = endMs - spokenUntil >= pauseMs || endMs - startMs >= longestMs;
    return isOver ? this.end() : { startMs, endMs: spokenUntil, isOver };
  }

  /** Ends the current speech, because no more sound follows. */
  end(): SpeechSpan | undefined {
    const speech = this.#speech;
    this.#speech = undefined;
    return speech && { ...speech, isOver: true };
  }
}
