import { SoundMixer } from '#features/broadcast/compositor/soundMixer.ts';
import { keepContextRunning } from '#features/microphone/sources/contextRunning.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** What the recorder hears of a broadcast. */
interface BroadcastSound {
  /** As the recorder opened it: it hears on after a pause. */
  readonly microphone: MediaStream;
  readonly stream: MediaStream;
  /** From now on the programme is heard. */
  play(program: MediaStream): void;
  /** The programme is about to end: from now on the microphone is heard alone. */
  playMicrophone(): void;
}

/** In milliseconds. What is mixed twice comes later than from the microphone, and on a busy device later still. */
export const programBehindMs = 500;

let current: BroadcastSound | undefined;

/** Of the recording under way, if that is a broadcast. */
export const broadcastSound = (): BroadcastSound | undefined => current;

/** The microphone, as late as the programme: whoever changes from one to the other loses no word. */
function lateMicrophone(context: AudioContext, microphone: MediaStream): MediaStream {
  const seconds = programBehindMs / 1000;
  const delay = new DelayNode(context, { delayTime: seconds, maxDelayTime: seconds });
  const output = context.createMediaStreamDestination();
  context.createMediaStreamSource(microphone).connect(delay).connect(output);
  return output.stream;
}

/**
 * Stands between the programme and the recorder, which can hear but one track from its start to its end, while the
 * programme ends with the page that makes it.
 */
export function openBroadcastSound(microphone: MediaStream): BroadcastSound {
  const mixer = new SoundMixer();
  const late = lateMicrophone(mixer.context, microphone);
  const closing = new AbortController();
  keepContextRunning(mixer.context, closing.signal);
  const sound: BroadcastSound = {
    microphone,
    stream: new MediaStream([mixer.track]),
    play: (program) => mixer.mix([program]),
    playMicrophone: () => mixer.mix([late]),
  };
  current = sound;
  const unfollow = useRecorderStore.subscribe((recorder) => {
    if (isRecordingUnderWay(recorder)) return;
    unfollow();
    closing.abort();
    mixer.stop();
    if (current === sound) current = undefined;
  });
  return sound;
}
