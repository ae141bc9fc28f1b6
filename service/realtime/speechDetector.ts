/** A stretch of speech, as far as it was heard. */
export interface SpeechSpan {
  startMs: number;
  endMs: number;
  isOver: boolean;
}

/** Loudness from which on somebody speaks; 1 is as loud as a recording can be. */
const speechLevel = 0.01;
const pauseMs = 600;
const longestMs = 8000;

function loudness(samples: Int16Array) {
  const squares = samples.reduce((sum, sample) => sum + (sample / 32768) ** 2, 0);
  return Math.sqrt(squares / samples.length);
}

const wordMs = 400;

/** As many words of a sentence as fit into the stretch. */
export const wordsOf = (sentence: string, { startMs, endMs }: SpeechSpan) =>
  sentence
    .split(' ')
    .slice(0, 1 + Math.floor((endMs - startMs) / wordMs))
    .join(' ');

/** Finds out when somebody speaks; what is said it does not understand. */
export class SpeechDetector {
  #stretch;
  /** Where the samples before ended. Until there are any, nothing is missing. */
  #heardUntilMs = Infinity;

  /** `begun`: what somebody was saying when it was last listened to. */
  constructor(begun?: Omit<SpeechSpan, 'isOver'>) {
    this.#stretch = begun;
  }

  /** Hears the next samples, 16 bits each, which end at that time. Answers while somebody speaks, and once at the end. */
  hear(pcm: Uint8Array, sampleRate: number, endMs: number): SpeechSpan | undefined {
    // A copy of its own, because samples cannot begin at an odd place in memory.
    const samples = new Int16Array(new Uint8Array(pcm).buffer, 0, pcm.length >> 1);
    const heardFromMs = endMs - (samples.length * 1000) / sampleRate;
    // What comes after missing sound is a stretch of its own.
    const isTorn = heardFromMs - this.#heardUntilMs >= pauseMs;
    this.#heardUntilMs = endMs;
    const last = isTorn ? this.end() : undefined;
    if (loudness(samples) >= speechLevel) {
      this.#stretch ??= { startMs: heardFromMs, endMs };
      this.#stretch.endMs = endMs;
    }
    if (last || !this.#stretch) return last;
    const { startMs, endMs: spokenUntil } = this.#stretch;
    const isOver = endMs - spokenUntil >= pauseMs || endMs - startMs >= longestMs;
    return isOver ? this.end() : { startMs, endMs: spokenUntil, isOver };
  }

  /** Nothing more is to be heard: who still speaks has finished. */
  end(): SpeechSpan | undefined {
    const stretch = this.#stretch;
    this.#stretch = undefined;
    return stretch && { ...stretch, isOver: true };
  }
}
