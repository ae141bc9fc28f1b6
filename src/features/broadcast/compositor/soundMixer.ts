import { abortableDelay } from '#base/abortable.ts';
import { createAudioContext } from '#features/microphone/audio/context.ts';

const isLive = (track: MediaStreamTrack): boolean => track.readyState === 'live';

/** What is silent for so long, as a microphone that is turned off, has nothing to miss. */
const soundPatienceMs = 2000;

/** Mixes the sound of several tracks into one. */
export class SoundMixer {
  readonly context: AudioContext;
  readonly #output: MediaStreamAudioDestinationNode;
  readonly #inputs = new Map<MediaStreamAudioTrack, MediaStreamAudioSourceNode>();

  /** Without a sample rate it is that of the device. */
  constructor(sampleRate?: number) {
    this.context = createAudioContext({ sampleRate, sinkId: { type: 'none' } })!;
    this.#output = this.context.createMediaStreamDestination();
    // Without any input there would be no sound at all, not even silence, and players show no picture without it.
    const silence = new ConstantSourceNode(this.context, { offset: 0 });
    silence.connect(this.#output);
    silence.start();
  }

  /** The same for as long as the mixer runs, whatever goes into it. */
  get track(): MediaStreamAudioTrack {
    return this.#output.stream.getAudioTracks()[0]!;
  }

  get inputCount(): number {
    return this.#inputs.size;
  }

  /** From now on these are heard, and nothing else. */
  mix(streams: readonly MediaStream[]): void {
    const tracks = new Set(streams.flatMap((stream) => stream.getAudioTracks()).filter(isLive));
    for (const [track, input] of this.#inputs) {
      if (tracks.has(track)) continue;
      input.disconnect();
      this.#inputs.delete(track);
    }
    for (const track of tracks) this.#inputOf(track).connect(this.#output);
    this.wake();
  }

  #inputOf(track: MediaStreamAudioTrack): MediaStreamAudioSourceNode {
    const known = this.#inputs.get(track);
    if (known) return known;
    const input = this.context.createMediaStreamSource(new MediaStream([track]));
    this.#inputs.set(track, input);
    return input;
  }

  /** Resolves once there is sound in a stream that is to be mixed next: the busier the device, the later it comes. */
  async untilHeard(stream: MediaStream): Promise<void> {
    const analyser = new AnalyserNode(this.context);
    for (const track of stream.getAudioTracks()) this.#inputOf(track).connect(analyser);
    const samples = new Float32Array(analyser.fftSize);
    const askedAt = Date.now();
    while (samples.every((sample) => sample === 0) && Date.now() - askedAt < soundPatienceMs) {
      await abortableDelay(20);
      analyser.getFloatTimeDomainData(samples);
    }
  }

  /** Browsers let sound sleep whenever they see a reason. */
  wake(): void {
    const { state } = this.context;
    if (state !== 'running' && state !== 'closed') this.context.resume().catch(() => {});
  }

  stop(): void {
    for (const input of this.#inputs.values()) input.disconnect();
    this.#inputs.clear();
    this.track.stop();
    this.context.close().catch(() => {});
  }
}
