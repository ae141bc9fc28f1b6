import { SoundMixer } from '#features/broadcast/compositor/soundMixer.ts';
import { programDelayMs } from '#features/broadcast/programBehind.ts';
import { keepContextRunning } from '#features/microphone/sources/contextRunning.ts';
import { isPaused, isRecordingUnderWay } from '#features/recorder/phase.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** What the recorder hears of a broadcast. */
interface BroadcastSound {
  /** As the recorder opened it: it hears on after a pause. */
  readonly microphone: MediaStream;
  readonly stream: MediaStream;
  /** From now on the programme is heard. */
  play(program: MediaStream): void;
  /** Nothing more goes into the programme. What it has heard until now comes first, and then the microphone from here on. */
  playMicrophone(): void;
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
    play(program) {
      isMicrophoneNext = false;
      mixer.mix([program]);
    },
    playMicrophone() {
      for (const track of microphone.getAudioTracks()) mixer.mixLate(track, programDelayMs);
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
