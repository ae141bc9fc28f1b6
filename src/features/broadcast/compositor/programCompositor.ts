import { startIntervalTimer } from './intervalTimer.ts';
import { openPictureMixer } from './openPictureMixer.ts';
import { programLayouts } from './programLayouts.ts';
import { SoundMixer } from './soundMixer.ts';
import { watchSound } from './watchSound.ts';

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
  readonly #picture = openPictureMixer({
    frameRate: 24,
    background: readBackground(),
  });
  readonly #sound = new SoundMixer();
  readonly #output = new MediaStream([this.#picture.track, this.#sound.track]);
  readonly #lifecycle = new AbortController();
  readonly #stopWaking: () => void;

  constructor() {
    this.#picture.arrange(programLayouts);
    watchSound(this.#sound, this.#lifecycle.signal);
    this.#sound.wake();
    this.#stopWaking = startIntervalTimer(() => this.#sound.wake(), 1000);
  }

  /** The same for as long as the compositor runs: what is seen and heard changes underneath. */
  stream(): MediaStream {
    return this.#output;
  }

  update({ camera, screen, audio = [] }: ProgramSources): void {
    this.#picture.show('camera', camera);
    this.#picture.show('screen', screen);
    this.#sound.mix(audio);
  }

  /** Ends the programme. What went into it goes on. */
  stop(): void {
    this.#stopWaking();
    this.#lifecycle.abort();
    this.#picture.stop();
    this.#sound.stop();
  }
}
