import { RecordingClock } from './clock.ts';
import { type CurrentTake, setCurrentTake, type TakeSound } from './currentTake.ts';

/** Makes a take for tests of live transcription, which record nothing. `sound` replaces its inputs. */
export function testTake(sound: Partial<TakeSound> = {}): CurrentTake {
  const clock = new RecordingClock();
  const take: CurrentTake = {
    sound: sound as TakeSound,
    clock,
    options: { summaryDetailLevel: 'standard', canTranslateTranscript: false },
    signal: new AbortController().signal,
    mediaEndMs: () => Math.round(clock.recordedMs),
    assignMoment() {},
    detachFromRealtimeClock() {},
    cancelStart() {},
  };
  setCurrentTake(take);
  return take;
}
