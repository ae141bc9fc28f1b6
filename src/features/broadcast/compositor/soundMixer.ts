import { abortableDelay } from '#base/abortable.ts';
import { createAudioContext } from '#features/microphone/audio/context.ts';

const isLive = (track: MediaStreamTrack): boolean => track.readyState === 'live';

/**
 * How long to wait for the first sound of a stream. The wait is limited, because a stream stays silent while its
 * microphone is off.
 */
const soundPatienceMs = 2000;

/** Mixes the sound of several tracks into one track. */
export class SoundMixer {
  readonly context: AudioContext;
  readonly #output: MediaStreamAudioDestinationNode;
  readonly #inputs = new Map<MediaStreamAudioTrack, MediaStreamAudioSourceNode>();

  /** Without `sampleRate`, the device's own sample rate is used. */
  constructor(sampleRate?: number) {
    this.context = createAudioContext({ sampleRate, sinkId: { type: 'none' } })!;
    this.#output = this.context.createMediaStreamDestination();
    // Connect a silent source. Without any input, the track would contain no data, and players would show no picture.
    const silence = new ConstantSourceNode(this.context, { offset: 0 });
    silence.connect(this.#output);
    silence.start();
  }

  /** The mixed sound. The track stays the same when its inputs change. */
  get track(): MediaStreamAudioTrack {
    return this.#output.stream.getAudioTracks()[0]!;
  }

  get inputCount(): number {
    return this.#inputs.size;
  }

  /** Mixes the sound of these streams. Earlier streams are removed. */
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
    const existingInput = this.#inputs.get(track);
    if (existingInput) return existingInput;
    const input = this.context.createMediaStreamSource(new MediaStream([track]));
    this.#inputs.set(track, input);
    return input;
  }

  /** Waits until a stream has sound. If a recording switched to a silent stream, it would have a gap. */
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

  /** Resumes the audio context, because browsers may suspend it at any time. */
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
