import { createHmac, randomBytes } from 'node:crypto';
import { mkdirSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { Table, type Codec } from './table.ts';

/** Everything that the service remembers, in one folder. */
export class State {
  readonly #tables = new Map<string, Table<unknown>>();

  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
  }

  /** The things of that name: the same table for everyone who asks. */
  table<Item>(name: string, codec?: Codec<Item>) {
    const file = join(this.folder, `${name}.jsonl`);
    const table = this.#tables.get(name) ?? (new Table(file, codec) as Table<unknown>);
    this.#tables.set(name, table);
    return table as Table<Item>;
  }

  close() {
    for (const table of this.#tables.values()) table.close();
  }

  /** Deletes everything that belongs to the user, also where nobody has looked since the start. */
  forget(uid: number) {
    for (const file of readdirSync(this.folder)) {
      if (file.endsWith('.jsonl')) this.table(file.slice(0, -'.jsonl'.length));
    }
    for (const table of this.#tables.values()) {
      for (const [id, item] of table.entries()) {
        if ((item as { uid?: number }).uid === uid) table.delete(id);
      }
    }
  }

  /** 1, 2, 3 and so on for each kind of thing; no number is given twice. */
  nextId(kind: string) {
    const numbers = this.table<number>('numbers');
    return numbers.put(kind, (numbers.get(kind) ?? 0) + 1);
  }

  /** Proves later that this service wrote the text. */
  sign(text: string) {
    const secrets = this.table<string>('secrets');
    const secret =
      secrets.get('signature') ?? secrets.put('signature', randomBytes(32).toString('hex'));
    return createHmac('sha256', secret).update(text).digest('base64url');
  }
}
