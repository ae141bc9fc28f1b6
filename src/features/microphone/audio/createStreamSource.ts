import { createAudioContext } from './context.ts';

/**
 * Creates an audio context with the stream as its source, or returns undefined if the platform has none. The sample
 * rate may be that of the device.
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
