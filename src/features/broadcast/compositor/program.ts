import { ConferenceProgramCompositor, type ProgramSources } from './programCompositor.ts';

/** The program stream of a broadcast. It continues if the connection to the audience breaks. */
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

  stop(): void {
    this.#sources = {};
    this.#compositor?.stop();
    this.#compositor = undefined;
  }
}
