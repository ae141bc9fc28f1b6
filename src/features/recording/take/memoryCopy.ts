import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';

/** A recording in memory, in case that its copy on this device cannot be read. */
export class MemoryCopy {
  #chunks: Blob[] = [];
  #size = 0;
  #isWhole = true;
  #isReleased = false;

  /** Past the limit, in bytes, it keeps nothing: half a recording would be taken for the whole. */
  constructor(private readonly limit: number) {}

  get isEmpty(): boolean {
    return this.#size === 0;
  }

  get isWhole(): boolean {
    return this.#isWhole && !this.#isReleased;
  }

  add(chunk: Blob): void {
    if (!this.isWhole) return;
    if (this.#size + chunk.size > this.limit) {
      this.#isWhole = false;
      this.#chunks = [];
      return;
    }
    this.#chunks.push(chunk);
    this.#size += chunk.size;
  }

  toBlob(type: string): Blob {
    if (this.#isReleased) throw new Error('Recording backup has already been released');
    if (!this.#isWhole) throw new UserFacingError(t('errors.saveRecordingFailed'));
    return new Blob(this.#chunks, { type });
  }

  release(): void {
    this.#isReleased = true;
    this.#chunks = [];
  }
}
