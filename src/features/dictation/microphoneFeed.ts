import { createAudioContext } from '#features/microphone/audio/context.ts';
import { createStreamSource } from '#features/microphone/audio/createStreamSource.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';

/** Samples in a block, about a quarter of a second. */
const blockSize = 4096;

export interface MicrophoneFeed {
  sampleRate: number;
  close: () => void;
}

/**
 * Calls `onBlock` with the sound of the microphone, block by block. Returns undefined if the browser has no
 * `AudioContext`.
 */
export function feedFromMicrophone(
  stream: MediaStream,
  sampleRate: number,
  onBlock: (samples: Float32Array) => void,
): MicrophoneFeed | undefined {
  const listening = createStreamSource(stream, () => createAudioContext({ sampleRate }));
  if (!listening) return undefined;
  const { context, source } = listening;
  const processor = context.createScriptProcessor(blockSize, 1, 1);
  // A script processor runs only if its output is connected. The gain of 0 keeps users from hearing themselves.
  const silence = new GainNode(context, { gain: 0 });
  processor.onaudioprocess = ({ inputBuffer }) => onBlock(inputBuffer.getChannelData(0));
  source.connect(processor).connect(silence).connect(context.destination);
  void context.resume();
  return {
    sampleRate: Math.round(context.sampleRate) || sampleRate,
    close() {
      processor.onaudioprocess = null;
      for (const node of [processor, silence, source]) node.disconnect();
      void context.close().catch(() => {});
      stopStreamTracks(stream);
    },
  };
}
