import { ConferenceProgramCompositor, type ProgramSources } from './programCompositor.ts';

/** The programme of a broadcast, made when it is first asked for. It goes on while the way to the audience breaks. */
export class ConferenceProgram {
  #sources: ProgramSources = {};
  #compositor?: ConferenceProgramCompositor;

  get isRunning(): boolean {
    return this.#compositor !== undefined;
  }

  recordingStream(): MediaStream {
    if (!this.#compositor) {
      this.#compositor = new ConferenceProgramCompositor();
      this.#compositor.update(this.#sources);
    }
    return this.#compositor.stream();
  }

  show(sources: ProgramSources): void {
    this.#sources = sources;
    this.#compositor?.update(sources);
  }

  /** Nobody sees it any more. A recording that hears it would miss a moment at any other sound, and ends it itself. */
  leaveTo(recording: AbortSignal): void {
    const compositor = this.#compositor;
    this.#sources = {};
    this.#compositor = undefined;
    compositor?.endPicture();
    recording.addEventListener('abort', () => compositor?.stop());
  }

  stop(): void {
    this.#sources = {};
    this.#compositor?.stop();
    this.#compositor = undefined;
  }
}
