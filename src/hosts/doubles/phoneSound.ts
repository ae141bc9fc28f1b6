import { abortableDelay } from '#base/abortable.ts';
import { toBase64 } from '../base64.ts';
import type { MobilePlugins } from '../mobile.ts';
import { hearTrack } from './phoneMicrophone.ts';
import type { HostDouble } from './plugins.ts';

const sampleRate = 16_000;

type Capture = Parameters<MobilePlugins['SystemAudio']['start']>[0];

/** What the phone plays: the sound of the browser's microphone, or what a test tells. */
export function phoneSound(emit: HostDouble['emit'], hasMicrophone = false) {
  let playing: MediaStreamTrack | undefined;
  async function play({ sessionId }: Capture): Promise<void> {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    playing = stream.getAudioTracks()[0]!;
    let sequence = 0;
    let told = Promise.resolve();
    void hearTrack(playing, sampleRate, (samples) => {
      const pcm = toBase64(new Uint8Array(samples.buffer));
      // A busy page reads its microphone in bursts. A phone does not.
      told = told.then(async () => {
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
