import { appendFileSync, existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';

const compactAfter = 4_000_000;

/** Records of one kind, held in memory and in a journal that the next start reads again. */
export class Table<Record> {
  readonly #file: string;
  readonly #records = new Map<string, Record>();
  #appended = 0;

  constructor(file: string) {
    this.#file = file;
    if (!existsSync(file)) return;
    const lines = readFileSync(file, 'utf8').split('\n');
    // What follows the last line break was cut off by a crash.
    for (const line of lines.slice(0, -1)) {
      const [id, record] = JSON.parse(line) as [string, Record?];
      if (record === undefined) this.#records.delete(id);
      else this.#records.set(id, record);
    }
    this.#compact();
  }

  get(id: string | number | bigint) {
    return this.#records.get(String(id));
  }

  all() {
    return [...this.#records.values()];
  }

  put(id: string | number | bigint, record: Record) {
    this.#records.set(String(id), record);
    this.#append([String(id), record]);
    return record;
  }

  delete(id: string | number | bigint) {
    if (this.#records.delete(String(id))) this.#append([String(id)]);
  }

  #append(entry: [string, Record?]) {
    const line = `${JSON.stringify(entry)}\n`;
    appendFileSync(this.#file, line);
    this.#appended += line.length;
    if (this.#appended > compactAfter) this.#compact();
  }

  #compact() {
    const lines = [...this.#records].map((entry) => `${JSON.stringify(entry)}\n`);
    writeFileSync(`${this.#file}.new`, lines.join(''));
    renameSync(`${this.#file}.new`, this.#file);
    this.#appended = 0;
  }
}
