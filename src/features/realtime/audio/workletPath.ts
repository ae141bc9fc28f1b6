/*
 * Captures sound in an audio worklet and turns its messages into frames for `onFrame`. Each reset
 * starts a new generation, whose number travels with requests and answers, so that messages from
 * before the reset are ignored. `flush` and `detach` wait for the audio thread, but only for a
 * limited time.
 */
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { audioLevelFromRms } from '#features/microphone/audio/levels.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import type { CapturePath, OnFrame } from './capturePath.ts';
import type { CaptureAnswer, CaptureFrame, CaptureRequest } from './captureWorklet.ts';
import workletUrl from './captureWorklet.ts?worker&url';

const flushLimitMs = 1000;

/** If loading the worklet takes longer, `openScriptPath` captures the sound instead. */
const patienceMs = 10_000;

/** Cuts and converts the frames on the audio thread, so that other work of the page doesn't delay them. */
export async function openWorkletPath(
  context: AudioContext,
  onFrame: OnFrame,
): Promise<CapturePath> {
  await withTimeout(
    context.audioWorklet.addModule(workletUrl),
    patienceMs,
    'The audio worklet does not load',
  );
  const node = new AudioWorkletNode(context, 'vorlane-realtime-audio-capture', {
    numberOfInputs: 1,
    numberOfOutputs: 1,
    channelCount: 1,
    channelCountMode: 'explicit',
    channelInterpretation: 'speakers',
  });
  let generation = 0;
  // Settles the flush in progress. The worklet's answer, the time limit, `reset` and `detach` can
  // all call it, and the first call wins because a promise settles only once.
  let answerFlush: ((isComplete: boolean) => void) | undefined;
  const send = (request: CaptureRequest) => node.port.postMessage(request);

  const deliver = (frame: CaptureFrame) => {
    if (frame.generation !== generation) return;
    // If the context is at 12.5 s and the frame was captured at 12.3 s, the lag is 200 ms.
    onFrame({
      audio: new Uint8Array(frame.pcm),
      level: audioLevelFromRms(frame.rms),
      lagMs: Math.max(0, (context.currentTime - frame.capturedAt) * 1000),
    });
  };
  node.port.onmessage = ({ data }: MessageEvent<CaptureAnswer>) => {
    if ('pcm' in data) deliver(data);
    else if (data.type === 'flushed' && data.generation === generation) answerFlush?.(true);
  };

  const path: CapturePath = {
    node,
    reset() {
      // The answer to a pending flush would carry the old generation and be ignored, so end the
      // flush as incomplete now.
      answerFlush?.(false);
      generation += 1;
      send({ type: 'reset', generation });
    },
    async flush() {
      const answer = new Promise<boolean>((resolve) => (answerFlush = resolve));
      const limit = setTimeout(() => answerFlush?.(false), flushLimitMs);
      send({ type: 'flush', generation });
      // The audio thread of a suspended context handles no messages, so resume the context.
      if (context.state === 'suspended') context.resume().catch(() => {});
      const isComplete = await answer;
      clearTimeout(limit);
      answerFlush = undefined;
      return isComplete;
    },
    async detach() {
      answerFlush?.(false);
      // Replacing the handler also stops the delivery of frames to `onFrame`.
      const ended = new Promise<unknown>((resolve) => (node.port.onmessage = resolve));
      send({ type: 'end' });
      await withSoftTimeout(ended, flushLimitMs);
      node.port.close();
    },
  };
  // Moves the generation from 0 to 1 and tells the worklet, before the caller gets the path.
  path.reset();
  return path;
}
