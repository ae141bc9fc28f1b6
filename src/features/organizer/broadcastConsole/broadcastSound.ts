import { SoundMixer } from '#features/broadcast/compositor/soundMixer.ts';
import { keepContextRunning } from '#features/microphone/sources/contextRunning.ts';
import { isPaused, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** The sound that the recorder records during a broadcast: the program stream or the microphone. */
interface BroadcastSound {
  /** The microphone that the recorder has opened. It replaces the program stream after a pause. */
  readonly microphone: MediaStream;
  readonly stream: MediaStream;
  /** Resolves once the program stream has sound and can replace the microphone. */
  untilHeard(program: MediaStream): Promise<void>;
  /** Switches the recorder to the program stream. */
  play(program: MediaStream): void;
  /** Switches the recorder to the microphone after the next pause. Called when the program stream is about to end. */
  playMicrophoneAfterPause(): void;
  /** When the program stream ended, in milliseconds since the epoch. Undefined once the organizer has returned. */
  programEndedAt?: number;
}

let runningSound: BroadcastSound | undefined;

/** Returns the sound of the running recording if that is a broadcast. */
export const broadcastSound = (): BroadcastSound | undefined => runningSound;

/**
 * Creates the stream that the recorder records during a broadcast. The stream keeps the same track when its source
 * changes.
 */
export function openBroadcastSound(microphone: MediaStream): BroadcastSound {
  const mixer = new SoundMixer();
  const closing = new AbortController();
  keepContextRunning(mixer.context, closing.signal);
  let isMicrophoneNext = false;
  const sound: BroadcastSound = {
    microphone,
    stream: new MediaStream([mixer.track]),
    untilHeard: (program) => mixer.untilHeard(program),
    play(program) {
      isMicrophoneNext = false;
      mixer.mix([program]);
    },
    playMicrophoneAfterPause() {
      isMicrophoneNext = true;
      sound.programEndedAt = Date.now();
    },
  };
  runningSound = sound;
  const unsubscribe = useRecorderStore.subscribe((recorder) => {
    if (isRecordingUnderWay(recorder)) {
      if (!isMicrophoneNext || isPaused(recorder)) return;
      isMicrophoneNext = false;
      mixer.mix([microphone]);
      return;
    }
    unsubscribe();
    closing.abort();
    mixer.stop();
    if (runningSound === sound) runningSound = undefined;
  });
  return sound;
}
