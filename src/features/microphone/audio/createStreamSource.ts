import { createAudioContext } from './context.ts';

/**
 * Creates an audio context with the stream as its source. Some browsers accept a stream only at the sample rate of the
 * device, so the context may have this rate instead of the one that `create` requests. Returns undefined if the
 * platform has no audio contexts.
 */
export function createStreamSource(
  stream: MediaStream,
  create: () => AudioContext | undefined = createAudioContext,
): { context: AudioContext; source: MediaStreamAudioSourceNode } | undefined {
  const context = create();
  if (!context) return undefined;
  try {
    return { context, source: context.createMediaStreamSource(stream) };
  } catch (failure) {
    context.close().catch(() => {});
    if (create === createAudioContext) throw failure;
    return createStreamSource(stream);
  }
}
