import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { startIntervalTimer } from './intervalTimer.ts';
import { openPictureMixer } from './openPictureMixer.ts';
import { type PictureLayout, programSize } from './picture.ts';
import { SoundMixer } from './soundMixer.ts';

const width = Math.round(programSize.width * 0.26);
const height = Math.round((width * 9) / 16);
const margin = 24;

const whole = { x: 0, y: 0, ...programSize };
/** The place of the camera over a shared screen. */
const corner = {
  x: programSize.width - margin - width,
  y: programSize.height - margin - height,
  width,
  height,
};

const screen = { id: 'screen', place: whole };

/** The screen with the camera in its corner, or only one of them if the other is off. */
const programLayouts: PictureLayout[] = [
  [screen, { id: 'camera', place: corner, isCropped: true, border: 4 }],
  [screen],
  [{ id: 'camera', place: whole }],
];

const kind = 'conference-program-audio';

/** Resumes the audio context whenever the browser interrupts it, and reports these interruptions to the service. */
function watchSound(mixer: SoundMixer, signal: AbortSignal): void {
  const { context } = mixer;
  let interruptedAt: number | undefined;

  function report(event: string, details: { interrupted_ms?: number } = {}): void {
    const record = {
      event,
      audio_context_state: context.state,
      audio_sources: mixer.inputCount,
      ...visibilityDiagnostics(),
      ...details,
    };
    console.warn(`[${kind}]`, record);
    reportClientErrorThrottled(kind, event, record);
  }

  function resumeIfNeeded(): void {
    const { state } = context;
    if (state === 'closed') return;
    if (state === 'running') {
      if (interruptedAt === undefined) return;
      report('audio_context_recovered', { interrupted_ms: Date.now() - interruptedAt });
      interruptedAt = undefined;
      return;
    }
    if (interruptedAt === undefined) {
      interruptedAt = Date.now();
      report(`audio_context_${state}`);
    }
    mixer.wake();
  }

  context.addEventListener('statechange', resumeIfNeeded, { signal });
  navigator.mediaDevices?.addEventListener('devicechange', () => mixer.wake(), { signal });
}

/** The pictures that the organizer currently shows. */
export interface ProgramPictures {
  camera?: MediaStream;
  screen?: MediaStream;
}

export interface ProgramSources extends ProgramPictures {
  /** The streams whose sound is mixed. */
  audio?: readonly MediaStream[];
}

/** Returns the darkest neutral colour of the interface. */
function readBackground(): string {
  const channels = getComputedStyle(document.documentElement).getPropertyValue('--neutral-950');
  return `rgb(${channels.trim() || '11 17 20'})`;
}

/** Creates the program stream: mixes the organizer's pictures into one picture, and their sounds into one sound. */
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

  /** Returns the program stream. Its tracks stay the same when the sources change. */
  stream(): MediaStream {
    return this.#output;
  }

  update({ camera, screen, audio = [] }: ProgramSources): void {
    this.#picture.show('camera', camera);
    this.#picture.show('screen', screen);
    this.#sound.mix(audio);
  }

  /** Ends the program stream, but not its sources. */
  stop(): void {
    this.#stopWaking();
    this.#lifecycle.abort();
    this.#picture.stop();
    this.#sound.stop();
  }
}
