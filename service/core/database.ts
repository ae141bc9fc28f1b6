import { rmSync } from 'node:fs';
import { dirname } from 'node:path';
import sqlite, { type Statement } from 'node-sqlite3-wasm';
import { flushFolder } from './flush.ts';

export type Value = string | number | null | Uint8Array;

/** What SQLite says of a file that is not as it was written. */
const signsOfDamage = /malformed|not a database/;

export const isDamage = (failure: unknown) => signsOfDamage.test(String(failure));

/** What it says where the disk is full. */
export const isLackOfRoom = (failure: unknown) =>
  /disk I\/O error|disk is full|ENOSPC/.test(String(failure));

/** It tells its last failure once more, and is gone all the same. */
function finalize(statement: Statement) {
  try {
    statement.finalize();
  } catch {
    // That was heard before.
  }
}

/** Removes the database with what belongs to it. */
export function removeDatabase(file: string) {
  for (const ending of ['', '-wal', '-journal', '.lock'])
    rmSync(file + ending, { recursive: true, force: true });
}

/** So many are written beside the file before they come into it, as SQLite itself would have it. */
const pagesBeside = 1000;

/** A database in one file, which nobody else has open. What is written outlives a kill and a power cut. */
export class Database {
  readonly #sqlite;
  readonly #statements = new Map<string, Statement>();
  readonly #done = new Set<string>();
  /** Whether somebody has met something that is not as it was written. */
  hasMetDamage = false;
  #timesSettled = 0;

  constructor(file: string, schema: string) {
    // Whoever was killed has left it behind.
    rmSync(`${file}.lock`, { recursive: true, force: true });
    this.#sqlite = new sqlite.Database(file);
    try {
      this.#sqlite.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA auto_vacuum = FULL');
      this.#sqlite.exec('PRAGMA journal_mode = WAL; PRAGMA journal_size_limit = 0');
      this.#sqlite.exec('PRAGMA synchronous = FULL; PRAGMA secure_delete = ON');
      this.#sqlite.exec(schema);
      flushFolder(dirname(file));
    } catch (failure) {
      this.#sqlite.close();
      throw failure;
    }
  }

  #prepared<Result>(sql: string, work: (statement: Statement) => Result): Result {
    const statement = this.#statements.get(sql) ?? this.#sqlite.prepare(sql);
    this.#statements.set(sql, statement);
    try {
      return work(statement);
    } catch (failure) {
      this.hasMetDamage ||= isDamage(failure);
      // One that has failed refuses its next use, too.
      this.#statements.delete(sql);
      finalize(statement);
      throw failure;
    }
  }

  /** Gives how many rows have changed. */
  run(sql: string, ...values: Value[]): number {
    return this.#prepared(sql, (statement) => statement.run(values)).changes;
  }

  /** Leaves out what it has run before. */
  once(sql: string) {
    if (!this.#done.has(sql)) this.run(sql);
    this.#done.add(sql);
  }

  /** What was run once is run again when somebody needs it. */
  forgetOnce() {
    this.#done.clear();
  }

  all<Row>(sql: string, ...values: Value[]) {
    return this.#prepared(sql, (statement) => statement.all(values)) as Row[];
  }

  get isInTransaction() {
    return this.#sqlite.inTransaction;
  }

  /** Does all of it or nothing. */
  together<Result>(work: () => Result): Result {
    if (this.#sqlite.inTransaction) return work();
    this.run('BEGIN');
    try {
      const result = work();
      this.run('COMMIT');
      return result;
    } catch (failure) {
      if (this.#sqlite.inTransaction) this.run('ROLLBACK');
      throw failure;
    }
  }

  /** Looks at all of the file, which takes a while. */
  isWhole() {
    try {
      const [found] = this.all<{ quick_check: string }>('PRAGMA quick_check(1)');
      return found?.quick_check === 'ok';
    } catch {
      return false;
    }
  }

  /** Does the work while the file rests: what is written meanwhile stays beside it. Tells whether nothing disturbed it. */
  async atRest(work: () => Promise<unknown>) {
    this.settle();
    const before = this.#timesSettled;
    this.all('PRAGMA wal_autocheckpoint = 0');
    try {
      await work();
    } finally {
      if (this.#sqlite.isOpen) this.all(`PRAGMA wal_autocheckpoint = ${pagesBeside}`);
    }
    return this.#sqlite.isOpen && this.#timesSettled === before;
  }

  /** Leaves everything in the one file, and nothing of what was deleted. */
  settle() {
    this.#timesSettled += 1;
    this.all('PRAGMA wal_checkpoint(TRUNCATE)');
  }

  /** Lets go of a file that is damaged. */
  abandon() {
    try {
      this.close();
    } catch {
      // It is not needed any more.
    }
  }

  close() {
    for (const statement of this.#statements.values()) finalize(statement);
    this.#sqlite.close();
  }
}
