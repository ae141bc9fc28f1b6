import { wavHeader, wavHeaderBytes } from '#base/wavHeader.ts';

/** A stretch in which one person speaks. */
export interface Turn {
  startMs: number;
  durationMs: number;
  /** In hertz. */
  pitch: number;
}

const rate = 8000;
const phraseSeconds = 2;

/** Returns the sound of a phrase: a hum that gets louder with each syllable, and falls towards the end. */
function phrase(pitch: number) {
  let phase = 0;
  return Uint8Array.from({ length: phraseSeconds * rate }, (_, index) => {
    const seconds = index / rate;
    phase += (2 * Math.PI * pitch * (1.1 - (0.2 * seconds) / phraseSeconds)) / rate;
    const syllable = Math.sin(Math.PI * 4.5 * seconds) ** 2;
    const voice = Math.sin(phase) + 0.5 * Math.sin(2 * phase) + 0.3 * Math.sin(5 * phase);
    return 128 + syllable * voice * 40;
  });
}

/** Returns a WAV file with a hum at the times when somebody speaks. */
export function speechLikeSound(turns: Turn[]) {
  const last = turns.at(-1)!;
  const samples = ((last.startMs + last.durationMs + 500) * rate) / 1000;
  const file = Buffer.alloc(wavHeaderBytes + samples, 128);
  file.set(wavHeader(samples, { sampleRate: rate, bytesPerSample: 1 }));
  const phrases = new Map(turns.map(({ pitch }) => [pitch, phrase(pitch)]));
  for (const { startMs, durationMs, pitch } of turns) {
    const start = wavHeaderBytes + (startMs * rate) / 1000;
    file.fill(phrases.get(pitch)!, start, start + (durationMs * rate) / 1000);
  }
  return file;
}
