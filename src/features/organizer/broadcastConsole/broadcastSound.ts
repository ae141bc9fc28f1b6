import { SoundMixer } from '#features/broadcast/compositor/soundMixer.ts';
import { keepContextRunning } from '#features/microphone/sources/contextRunning.ts';
import { isPaused, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** What the recorder hears of a broadcast. */
interface BroadcastSound {
  /** As the recorder opened it: it hears on after a pause. */
  readonly microphone: MediaStream;
  readonly stream: MediaStream;
  /** Fires once the recorder hears nothing more. */
  readonly signal: AbortSignal;
  /** Resolves once the programme can take the place of what is heard now. */
  untilHeard(program: MediaStream): Promise<void>;
  /** From now on the programme is heard. */
  play(program: MediaStream): void;
  /** The programme is about to end. Its last sound belongs before the pause, after which the microphone is heard. */
  playMicrophoneLater(): void;
  /** When the programme ended, in milliseconds since the epoch. Nothing once its organizer is back. */
  leftAt?: number;
}

let current: BroadcastSound | undefined;

/** Of the recording under way, if that is a broadcast. */
export const broadcastSound = (): BroadcastSound | undefined => current;

/**
 * Stands between the programme and the recorder, which can hear but one track from its start to its end, while the
 * programme ends with the page that makes it.
 */
export function openBroadcastSound(microphone: MediaStream): BroadcastSound {
  const mixer = new SoundMixer();
  const closing = new AbortController();
  keepContextRunning(mixer.context, closing.signal);
  let isMicrophoneNext = false;
  const sound: BroadcastSound = {
    microphone,
    stream: new MediaStream([mixer.track]),
    signal: closing.signal,
    untilHeard: (program) => mixer.untilHeard(program),
    play(program) {
      isMicrophoneNext = false;
      mixer.mix([program]);
    },
    playMicrophoneLater() {
      isMicrophoneNext = true;
      sound.leftAt = Date.now();
    },
  };
  current = sound;
  const unfollow = useRecorderStore.subscribe((recorder) => {
    if (isRecordingUnderWay(recorder)) {
      if (!isMicrophoneNext || isPaused(recorder)) return;
      isMicrophoneNext = false;
      mixer.mix([microphone]);
      return;
    }
    unfollow();
    closing.abort();
    mixer.stop();
    if (current === sound) current = undefined;
  });
  return sound;
}
