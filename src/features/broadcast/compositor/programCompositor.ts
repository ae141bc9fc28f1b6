import { startIntervalTimer } from './intervalTimer.ts';
import { hiddenVideo, paintProgram, programSize, showIn } from './picture.ts';
import { SoundMixer } from './soundMixer.ts';
import { watchSound } from './watchSound.ts';

export const programFrameRate = 24;

/** What an organizer shows at the moment. */
export interface ProgramPictures {
  camera?: MediaStream;
  screen?: MediaStream;
}

export interface ProgramSources extends ProgramPictures {
  /** Whose sound is mixed. */
  audio?: readonly MediaStream[];
}

/** The darkest neutral colour of the interface. */
function readBackground(): string {
  const channels = getComputedStyle(document.documentElement).getPropertyValue('--neutral-950');
  return `rgb(${channels.trim() || '11 17 20'})`;
}

/** Makes one picture with its sound out of all that an organizer shows and says. */
export class ConferenceProgramCompositor {
  readonly #camera = hiddenVideo();
  readonly #screen = hiddenVideo();
  readonly #context: CanvasRenderingContext2D;
  readonly #background = readBackground();
  readonly #sound: SoundMixer;
  readonly #output: MediaStream;
  readonly #lifecycle = new AbortController();
  readonly #stopFrames: () => void;
  #frameCount = 0;

  constructor() {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, programSize);
    const context = canvas.getContext('2d', { alpha: false });
    if (!context) throw new Error('Conference video compositor is unavailable');
    this.#context = context;
    this.#sound = new SoundMixer();
    const [picture] = canvas.captureStream(programFrameRate).getVideoTracks();
    this.#output = new MediaStream([picture!, this.#sound.track]);
    watchSound(this.#sound, this.#lifecycle.signal);
    this.#sound.wake();
    this.#paint();
    this.#stopFrames = startIntervalTimer(() => this.#tick(), 1000 / programFrameRate);
  }

  /** The same for as long as the compositor runs: what is seen and heard changes underneath. */
  stream(): MediaStream {
    return this.#output;
  }

  update({ camera, screen, audio = [] }: ProgramSources): void {
    showIn(this.#camera, camera);
    showIn(this.#screen, screen);
    this.#sound.mix(audio);
  }

  /** Ends the programme. What went into it goes on. */
  stop(): void {
    this.#stopFrames();
    this.#lifecycle.abort();
    showIn(this.#camera, undefined);
    showIn(this.#screen, undefined);
    for (const track of this.#output.getTracks()) track.stop();
    this.#sound.stop();
  }

  #paint(): void {
    paintProgram(this.#context, this.#background, this.#screen, this.#camera);
  }

  #tick(): void {
    this.#paint();
    this.#frameCount += 1;
    if (this.#frameCount % programFrameRate === 0) this.#sound.wake();
  }
}
