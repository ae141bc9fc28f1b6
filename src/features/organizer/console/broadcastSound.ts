import { SoundMixer } from '#features/broadcast/compositor/soundMixer.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** What the recorder hears of a broadcast. */
export interface BroadcastSound {
  /** As the recorder opened it: it hears on while the recording is paused and goes on. */
  readonly microphone: MediaStream;
  readonly stream: MediaStream;
  /** From now on this is heard, in place of what was before. */
  play(stream: MediaStream): void;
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
  const sound: BroadcastSound = {
    microphone,
    stream: new MediaStream([mixer.track]),
    play: (stream) => mixer.mix([stream]),
  };
  current = sound;
  const unfollow = useRecorderStore.subscribe((recorder) => {
    if (isRecordingUnderWay(recorder)) return;
    unfollow();
    mixer.stop();
    if (current === sound) current = undefined;
  });
  return sound;
}
