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

  /**
   * Ends the picture, but keeps the sound until the recording has ended. If the recording switched to another stream,
   * it would lose some sound.
   */
  keepOnlySound(recording: AbortSignal): void {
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
