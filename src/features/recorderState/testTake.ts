import { RecordingClock } from './clock.ts';
import { type CurrentTake, leaveFormerRecording, type TakeSound } from './currentTake.ts';

/** A recording of which only the live transcription is tried. Its sound may be exchanged. */
export function testTake(sound: Partial<TakeSound> = {}): CurrentTake {
  const clock = new RecordingClock();
  const take: CurrentTake = {
    sound: sound as TakeSound,
    clock,
    options: { summaryDetailLevel: 'standard', canTranslateTranscript: false },
    signal: new AbortController().signal,
    mediaEndMs: () => Math.round(clock.recordedMs),
    belongsTo() {},
    countAlone() {},
    leaveStart() {},
  };
  leaveFormerRecording(take);
  return take;
}
