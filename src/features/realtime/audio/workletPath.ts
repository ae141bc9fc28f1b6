import { audioLevelFromRms } from '#features/recorder/audio/levels.ts';
import type { CapturePath, TakeFrame } from './capturePath.ts';
import type { CaptureAnswer, CaptureRequest } from './captureWorklet.ts';
// oxlint-disable-next-line import/default -- the build gives the address of a file of its own
import workletUrl from './captureWorklet.ts?worker&url';

const flushLimit = 1000;

const loading = new WeakMap<AudioContext, Promise<void>>();

/** Whoever asks again shares what has begun, and its failure. */
export async function loadCaptureWorklet(context: AudioContext): Promise<void> {
  const loaded = loading.get(context) ?? context.audioWorklet.addModule(workletUrl);
  loading.set(context, loaded);
  await loaded;
}

/** Cuts and converts the frames on the audio thread, away from the page's own work. */
export async function openWorkletPath(
  context: AudioContext,
  takeFrame: TakeFrame,
): Promise<CapturePath> {
  await loadCaptureWorklet(context);
  const node = new AudioWorkletNode(context, 'vorlane-realtime-audio-capture', {
    numberOfInputs: 1,
    numberOfOutputs: 1,
    channelCount: 1,
    channelCountMode: 'explicit',
    channelInterpretation: 'speakers',
  });
  let generation = 0;
  let answerFlush: ((isComplete: boolean) => void) | undefined;
  const ask = (type: CaptureRequest['type']) =>
    node.port.postMessage({ type, generation } satisfies CaptureRequest);

  node.port.onmessage = ({ data }: MessageEvent<CaptureAnswer>) => {
    if (data.generation !== generation) return;
    if ('type' in data) return answerFlush?.(true);
    takeFrame({
      audio: new Uint8Array(data.pcm),
      level: audioLevelFromRms(data.rms),
      lagMs: Math.max(0, (context.currentTime - data.capturedAt) * 1000),
    });
  };

  const path: CapturePath = {
    node,
    reset() {
      answerFlush?.(false);
      generation += 1;
      ask('reset');
    },
    async flush() {
      const answer = new Promise<boolean>((resolve) => (answerFlush = resolve));
      const limit = setTimeout(() => answerFlush?.(false), flushLimit);
      ask('flush');
      // The audio thread of a suspended context hears nothing.
      if (context.state === 'suspended') context.resume().catch(() => {});
      const isComplete = await answer;
      clearTimeout(limit);
      answerFlush = undefined;
      return isComplete;
    },
    detach() {
      answerFlush?.(false);
      node.port.onmessage = null;
    },
  };
  path.reset();
  return path;
}
