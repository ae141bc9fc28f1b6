import { SoundMixer } from '#features/broadcast/compositor/soundMixer.ts';
import { programDelayMs } from '#features/broadcast/programBehind.ts';
import { sourceChanges } from '#features/broadcast/publisher/keptSources.ts';
import { keepContextRunning } from '#features/microphone/sources/contextRunning.ts';
import { isRecordingUnderWay } from '#features/recorder/phase.ts';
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
  /**
   * The programme is about to end. Its last sound belongs before the pause, after which the microphone is heard, unless it
   * is still turned off.
   */
  playMicrophoneLater(isMuted: () => boolean): void;
  /** When the programme ended, in milliseconds since the epoch. */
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
  let isMutedNext: (() => boolean) | undefined;
  const sound: BroadcastSound = {
    microphone,
    stream: new MediaStream([mixer.track]),
    play(program) {
      isMutedNext = undefined;
      sound.leftAt = undefined;
      mixer.mix([program]);
    },
    playMicrophone() {
      for (const track of microphone.getAudioTracks()) mixer.mixLate(track, programDelayMs);
    },
    playMicrophoneLater(isMuted) {
      isMutedNext = isMuted;
      sound.leftAt = Date.now();
    },
  };
  current = sound;
  const playNext = () => {
    if (isMutedNext?.() !== false || useRecorderStore.getState().phase === 'paused') return;
    isMutedNext = undefined;
    mixer.mix([microphone]);
  };
  const forgetSources = sourceChanges.add(playNext);
  const unfollow = useRecorderStore.subscribe((recorder) => {
    if (isRecordingUnderWay(recorder)) return playNext();
    unfollow();
    forgetSources();
    closing.abort();
    mixer.stop();
    if (current === sound) current = undefined;
  });
  return sound;
}
