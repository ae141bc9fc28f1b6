import { RecordingAudioBacklogError } from '../errors.ts';

interface Entry<Value> {
  value: Value;
  bytes: number;
  stored(): void;
  failed(failure: unknown): void;
}

const defaultLimit = 256 * 1024;

/**
 * Stores captured values in batches, so that the capture doesn't wait for the disk. Refuses values beyond its limit.
 */
export class RecordingPersistenceQueue<Value> {
  readonly #pending: Entry<Value>[] = [];
  #bytes = 0;
  #draining?: Promise<void>;

  constructor(
    private readonly write: (values: Value[]) => Promise<void>,
    private readonly limit = defaultLimit,
  ) {}

  get isEmpty(): boolean {
    return this.#pending.length === 0;
  }

  assertCapacity(bytes: number): void {
    if (this.#bytes + bytes > this.limit) throw new RecordingAudioBacklogError();
  }

  /** Resolves when the value is stored. Throws at once if the queue is full. */
  append(value: Value, bytes: number): Promise<void> {
    this.assertCapacity(bytes);
    const stored = new Promise<void>((resolve, reject) => {
      this.#pending.push({ value, bytes, stored: resolve, failed: reject });
    });
    this.#bytes += bytes;
    this.flush().catch(() => {});
    return stored;
  }

  /** Resolves when everything is stored. Values that could not be stored earlier are written again. */
  async flush(): Promise<void> {
    if (!this.isEmpty) await (this.#draining ??= this.#drain());
  }

  async #drain(): Promise<void> {
    try {
      // Wait until the current code has finished, so that values that are added together are written together.
      await undefined;
      while (!this.isEmpty) {
        const batch = [...this.#pending];
        await this.write(batch.map(({ value }) => value));
        this.#pending.splice(0, batch.length);
        for (const { bytes, stored } of batch) {
          this.#bytes -= bytes;
          stored();
        }
      }
    } catch (failure) {
      for (const { failed } of this.#pending) failed(failure);
      throw failure;
    } finally {
      this.#draining = undefined;
    }
  }
}
