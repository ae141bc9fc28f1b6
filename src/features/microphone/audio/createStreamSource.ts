import { createAudioContext } from './context.ts';

/**
 * A stream in an audio context of the wanted kind. Some browsers take it only at the rate of the device, and get that.
 * Nothing where the platform has no audio contexts.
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
