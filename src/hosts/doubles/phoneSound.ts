import { abortableDelay } from '#base/abortable.ts';
import { toBase64 } from '../base64.ts';
import type { MobilePlugins } from '../mobile.ts';
import { readSamples } from './phoneMicrophone.ts';
import type { HostDouble } from './plugins.ts';

const sampleRate = 16_000;

type Capture = Parameters<MobilePlugins['SystemAudio']['start']>[0];

/**
 * The plugin that captures the sound that the phone plays. The sound comes from the browser's microphone or from the
 * test.
 */
export function phoneSound(emit: HostDouble['emit'], hasMicrophone = false) {
  let playing: MediaStreamTrack | undefined;
  async function play({ sessionId }: Capture): Promise<void> {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    playing = stream.getAudioTracks()[0]!;
    let sequence = 0;
    let sent = Promise.resolve();
    void readSamples(playing, sampleRate, (samples) => {
      const pcm = toBase64(new Uint8Array(samples.buffer));
      // A busy page receives the samples in bursts, but a phone sends them evenly.
      sent = sent.then(async () => {
        emit('SystemAudio', 'data', { sessionId, pcm, sequence: (sequence += 1) });
        await abortableDelay((samples.length * 1000) / sampleRate);
      });
    });
  }
  return {
    async start(capture: Capture) {
      if (hasMicrophone) await play(capture);
      return { started: true, captureReadyMs: 40 };
    },
    stop: () => playing?.stop(),
    acknowledge: () => undefined,
  };
}
