import { clamp } from '#base/clamp.ts';
import { rmsOf } from '../audio/levels.ts';

/** In seconds. So long the service may take to let a recording go on. */
const memory = 10;
/** In seconds. Words begin softly. */
const head = 0.5;
/** In seconds. What does not go on at once is tried again no sooner. */
const patience = 1;
const blockSize = 8192;
/** The least and the most that sets a voice apart; in between it is so many times as loud as the room. */
const soft = 0.001;
const loud = 0.008;
const aboveRoom = 3;

interface Listening {
  readonly memory: DelayNode;
  readonly gate: GainNode;
  readonly ear: ScriptProcessorNode;
  /** On the clock of the context, in seconds. Absent until somebody speaks. */
  spokenSince?: number;
}

/** All that a recording hears, on its way into one mono track. */
export class RecordedLine {
  readonly input: GainNode;
  readonly #output: MediaStreamAudioDestinationNode;
  #listening?: Listening;

  constructor(private readonly context: AudioContext) {
    this.input = context.createGain();
    this.#output = context.createMediaStreamDestination();
    this.#output.channelCount = 1;
    this.input.connect(this.#output);
  }

  get stream(): MediaStream {
    return this.#output.stream;
  }

  /** How far the stream is behind what is heard, in milliseconds. */
  get behindMs(): number {
    return (this.#listening?.memory.delayTime.value ?? 0) * 1000;
  }

  /** Falls silent, but hears on, and tells once when somebody speaks. What they say is remembered. */
  hearOn(onVoice: (deafMs: number) => void): void {
    const { context, input } = this;
    this.catchUp();
    input.disconnect();
    const listening: Listening = {
      memory: context.createDelay(memory),
      gate: new GainNode(context, { gain: 0 }),
      ear: context.createScriptProcessor(blockSize, 1, 1),
    };
    this.#listening = listening;
    const { ear, gate } = listening;
    input.connect(listening.memory).connect(gate).connect(this.#output);
    // Browsers run only what leads somewhere. It adds nothing.
    input.connect(ear).connect(this.#output);
    const begunAt = context.currentTime;
    let room = Infinity;
    let heardOn = Date.now();
    let deafMs = 0;
    ear.onaudioprocess = ({ inputBuffer }) => {
      const loudness = rmsOf(inputBuffer.getChannelData(0));
      const now = context.currentTime;
      deafMs = Math.max(deafMs, Date.now() - heardOn);
      heardOn = Date.now();
      if (loudness > clamp(room * aboveRoom, soft, loud))
        listening.spokenSince ??= now - 2 * inputBuffer.duration - head;
      room = Math.min(room, loudness);
      if (listening.spokenSince === undefined || now - begunAt < patience) return;
      ear.onaudioprocess = null;
      ear.disconnect();
      onVoice(deafMs);
    };
  }

  /** Goes on with the first word that was said while it heard on. Tells whether there was one. */
  goOn(): boolean {
    const { spokenSince, memory: remembered, gate } = this.#listening ?? {};
    if (spokenSince === undefined) return false;
    remembered!.delayTime.value = Math.min(memory, this.context.currentTime - spokenSince);
    gate!.gain.value = 1;
    return true;
  }

  /** Forgets what it remembers, and is in time again. */
  catchUp(): void {
    if (!this.#listening) return;
    const { ear, gate } = this.#listening;
    this.#listening = undefined;
    ear.onaudioprocess = null;
    ear.disconnect();
    gate.disconnect();
    this.input.disconnect();
    this.input.connect(this.#output);
  }
}
