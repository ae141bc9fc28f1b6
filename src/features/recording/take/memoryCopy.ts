import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { t } from '#i18n/texts.ts';

/** A copy of the recording in memory, in case the copy on the disk can't be read. */
export class MemoryCopy {
  #chunks: Blob[] = [];
  #size = 0;
  #isWhole = true;
  #isReleased = false;

  /** `limit` is in bytes. A larger recording isn't kept at all, so that a part can't be mistaken for the whole. */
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
