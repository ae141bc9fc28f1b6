import { appendFileSync, existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';

const compactAfter = 4_000_000;

type Id = string | number | bigint;

/** How a record is written as JSON and read again. */
export interface Codec<Record> {
  toJson(record: Record): unknown;
  fromJson(json: unknown): Record;
}

const plain = { toJson: (record: unknown) => record, fromJson: (json: unknown) => json };

/** Records of one kind, held in memory and in a journal that the next start reads again. */
export class Table<Record> {
  readonly #file: string;
  readonly #codec: Codec<Record>;
  readonly #records = new Map<string, Record>();
  #appended = 0;

  constructor(file: string, codec = plain as Codec<Record>) {
    this.#file = file;
    this.#codec = codec;
    if (!existsSync(file)) return;
    // What follows the last line break was cut off by a crash.
    const lines = readFileSync(file, 'utf8').split('\n').slice(0, -1);
    const entries = lines.map((line) => JSON.parse(line) as [string, unknown]);
    // The last entry of a record is the one that counts; without a value it was deleted.
    for (const [id, json] of new Map(entries)) {
      if (json !== undefined) this.#records.set(id, codec.fromJson(json));
    }
    this.#compact();
  }

  get(id: Id) {
    return this.#records.get(String(id));
  }

  entries() {
    return [...this.#records];
  }

  all() {
    return [...this.#records.values()];
  }

  put(id: Id, record: Record) {
    this.#records.set(String(id), record);
    this.#append([String(id), this.#codec.toJson(record)]);
    return record;
  }

  delete(id: Id) {
    if (this.#records.delete(String(id))) this.#append([String(id)]);
  }

  #append(entry: [string, unknown?]) {
    const line = `${JSON.stringify(entry)}\n`;
    appendFileSync(this.#file, line);
    this.#appended += line.length;
    if (this.#appended > compactAfter) this.#compact();
  }

  #compact() {
    const entries = this.entries().map(([id, record]) => [id, this.#codec.toJson(record)]);
    const lines = entries.map((entry) => `${JSON.stringify(entry)}\n`);
    writeFileSync(`${this.#file}.new`, lines.join(''));
    renameSync(`${this.#file}.new`, this.#file);
    this.#appended = 0;
  }
}
