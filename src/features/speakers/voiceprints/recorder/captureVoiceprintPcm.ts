import {
  createAudioContext,
  waitForAudioContextRunning,
} from '#features/microphone/audio/context.ts';
import type { RecordingCapture } from '#features/microphone/captureShapes.ts';
import type { MicrophoneDevice } from '#features/microphone/devices/devices.ts';
import { ensureMicrophoneAccess } from '#features/microphone/devices/guard.ts';
import { RecordingGateAbort } from '#features/microphone/sources/failures.ts';
import { openRecordingCapture } from '#features/microphone/sources/openCapture.ts';
import { toPcm16, type VoiceprintPcmSample, voiceSampleRate } from './pcm.ts';

/** Running recording of a voice sample. */
export interface VoiceprintCapture {
  readonly microphone?: MicrophoneDevice;
  /** Duration of the recorded sound, without pauses. */
  readonly durationSeconds: number;
  pause(): void;
  resume(): Promise<void>;
  /** Ends the recording and returns the sample. */
  stop(): VoiceprintPcmSample;
  cancel(): void;
}

interface VoiceprintCaptureOptions {
  signal?: AbortSignal;
  /** Called if the microphone is lost. The sound up to that point is kept. */
  onInterrupted?: () => void;
}

/** Number of audio values in a block, which lasts about a tenth of a second. */
const blockSize = 4096;
/** Maximum number of audio values, of two bytes each. The service accepts at most 4.5 MiB. */
const mostSamples = (4.5 * 1024 * 1024) / 2;

class PcmCapture implements VoiceprintCapture {
  readonly #source: RecordingCapture;
  readonly #context: AudioContext;
  readonly #processor: ScriptProcessorNode;
  readonly #nodes: AudioNode[];
  readonly #blocks: Float32Array[] = [];
  readonly #capacity: number;
  #length = 0;
  #isPaused = false;
  /** Time from which sound is kept. Earlier blocks may contain sound from before the start. */
  #startsAt = Infinity;

  constructor(source: RecordingCapture, context: AudioContext, onLevel: (rms: number) => void) {
    this.#source = source;
    this.#context = context;
    const rate = Math.round(context.sampleRate) || voiceSampleRate;
    this.#capacity = Math.floor((mostSamples * rate) / voiceSampleRate);
    this.#processor = context.createScriptProcessor(blockSize, 1, 1);
    this.#processor.onaudioprocess = ({ inputBuffer, playbackTime }) => {
      if (!this.#isPaused && playbackTime >= this.#startsAt)
        this.#keep(inputBuffer.getChannelData(0), onLevel);
    };
    // The browser calls the processor only if it is connected to the output. With a gain of 0, the user doesn't hear
    // their own voice.
    const silence = new GainNode(context, { gain: 0 });
    const input = context.createMediaStreamSource(source.stream);
    input.connect(this.#processor).connect(silence).connect(context.destination);
    this.#nodes = [this.#processor, silence, input];
  }

  get microphone() {
    return this.#source.microphone;
  }

  get durationSeconds() {
    return this.#length / this.#context.sampleRate;
  }

  async start(signal?: AbortSignal): Promise<void> {
    this.#startsAt = this.#context.currentTime;
    await waitForAudioContextRunning(this.#context, signal);
  }

  /** Stops keeping sound. Doesn't pause the microphone, because `openRecordingCapture` handles the interruption. */
  interrupt(): void {
    this.#isPaused = true;
  }

  pause(): void {
    this.#isPaused = true;
    this.#source.pauseMicrophone();
  }

  async resume(): Promise<void> {
    await this.#source.resumeMicrophone?.();
    await this.start();
    this.#isPaused = false;
  }

  stop(): VoiceprintPcmSample {
    this.cancel();
    const samples = new Float32Array(this.#length);
    let offset = 0;
    for (const block of this.#blocks) {
      samples.set(block, offset);
      offset += block.length;
    }
    const pcm = toPcm16(samples, this.#context.sampleRate);
    return { pcm, sample_rate: voiceSampleRate, duration_sec: pcm.length / 2 / voiceSampleRate };
  }

  cancel(): void {
    this.#processor.onaudioprocess = null;
    for (const node of this.#nodes) node.disconnect();
    this.#source.cleanup();
    if (this.#context.state !== 'closed') void this.#context.close().catch(() => {});
  }

  #keep(samples: Float32Array, onLevel: (rms: number) => void): void {
    const room = this.#capacity - this.#length;
    if (room <= 0) return;
    const block = samples.slice(0, room).map((sample) => Math.max(-1, Math.min(1, sample)));
    this.#blocks.push(block);
    this.#length += block.length;
    const squares = block.reduce((sum, sample) => sum + sample * sample, 0);
    onLevel(Math.sqrt(squares / block.length));
  }
}

/** Records a voice sample from the microphone. `onLevel` receives the volume of each block. */
export async function captureVoiceprintPcm(
  onLevel: (rms: number) => void,
  { signal, onInterrupted }: VoiceprintCaptureOptions = {},
): Promise<VoiceprintCapture> {
  const access = await ensureMicrophoneAccess('voiceprint');
  if (access !== 'granted') throw new RecordingGateAbort(access);
  let capture: PcmCapture | undefined;
  const interrupt = () => {
    capture?.interrupt();
    onInterrupted?.();
  };
  const source = await openRecordingCapture('microphone', {
    signal,
    onMicrophoneInterrupted: interrupt,
    // A sample that contains silence is useless, so a muted microphone counts as an interruption.
    onMicrophoneMuted: (isMuted) => isMuted && interrupt(),
  });
  let context: AudioContext | undefined;
  try {
    context = createAudioContext();
    if (!context) throw new Error('AudioContext unsupported');
    capture = new PcmCapture(source, context, onLevel);
    await capture.start(signal);
    return capture;
  } catch (failure) {
    source.cleanup();
    if (capture) capture.cancel();
    else void context?.close();
    throw failure;
  }
}
