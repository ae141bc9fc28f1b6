import { rmSync } from 'node:fs';
import { dirname } from 'node:path';
import sqlite, { type Statement } from 'node-sqlite3-wasm';
import { flushFolder } from './flush.ts';

export type Value = string | number | null | Uint8Array;

/** Parts of SQLite's error messages for a damaged file. */
const signsOfDamage = /malformed|not a database/;

export const isDamage = (failure: unknown) => signsOfDamage.test(String(failure));

/** Whether an error means that the disk is full. */
export const isLackOfRoom = (failure: unknown) =>
  /disk I\/O error|disk is full|ENOSPC/.test(String(failure));

/** Frees a statement. Ignores the statement's last error, which SQLite throws again here. */
function finalize(statement: Statement) {
  try {
    statement.finalize();
  } catch {
    // This error was already thrown when the statement ran.
  }
}

/** Deletes a database with the files that belong to it. */
export function removeDatabase(file: string) {
  for (const ending of ['', '-wal', '-journal', '.lock'])
    rmSync(file + ending, { recursive: true, force: true });
}

/**
 * The number of pages in the write-ahead log at which SQLite copies them to the database file. The value is SQLite's
 * default.
 */
const checkpointPages = 1000;

/** A database in one file, which no other process may open. Written data survives a crash and a power failure. */
export class Database {
  readonly #sqlite;
  readonly #statements = new Map<string, Statement>();
  /** The statements that `once` has run. */
  readonly #runOnce = new Set<string>();
  /** Set when SQLite has reported damage in the file. */
  hasMetDamage = false;
  /** How often the write-ahead log was written to the database file by `emptyLog`. */
  #timesEmptied = 0;

  constructor(file: string, schema: string) {
    // A process that was killed leaves its lock behind.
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
      // SQLite would throw the error again at the next use of this statement, so prepare a new one then.
      this.#statements.delete(sql);
      finalize(statement);
      throw failure;
    }
  }

  /** Runs a statement. Returns the number of changed rows. */
  run(sql: string, ...values: Value[]): number {
    return this.#prepared(sql, (statement) => statement.run(values)).changes;
  }

  /** Runs a statement, unless it has run before. */
  once(sql: string) {
    if (!this.#runOnce.has(sql)) this.run(sql);
    this.#runOnce.add(sql);
  }

  /** Lets `once` run its statements again. */
  forgetOnce() {
    this.#runOnce.clear();
  }

  all<Row>(sql: string, ...values: Value[]) {
    return this.#prepared(sql, (statement) => statement.all(values)) as Row[];
  }

  get isInTransaction() {
    return this.#sqlite.inTransaction;
  }

  /** Runs the work in one transaction. If it throws, nothing is changed. */
  transact<Result>(work: () => Result): Result {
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

  /** Checks the whole file for damage, which takes a while. */
  isIntact() {
    try {
      const [found] = this.all<{ quick_check: string }>('PRAGMA quick_check(1)');
      return found?.quick_check === 'ok';
    } catch {
      return false;
    }
  }

  /**
   * Runs work that reads the database file directly. During this time, SQLite writes only to the write-ahead log.
   * Returns false if the file was changed nevertheless.
   */
  async withUnchangedFile(work: () => Promise<unknown>) {
    this.emptyLog();
    const before = this.#timesEmptied;
    this.all('PRAGMA wal_autocheckpoint = 0');
    try {
      await work();
    } finally {
      if (this.#sqlite.isOpen) this.all(`PRAGMA wal_autocheckpoint = ${checkpointPages}`);
    }
    return this.#sqlite.isOpen && this.#timesEmptied === before;
  }

  /**
   * Writes all changes from the write-ahead log to the database file. Empties the log, because it may contain deleted
   * data.
   */
  emptyLog() {
    this.#timesEmptied += 1;
    this.all('PRAGMA wal_checkpoint(TRUNCATE)');
  }

  /** Closes a damaged database. */
  abandon() {
    try {
      this.close();
    } catch {
      // A damaged database may throw here, but is no longer needed.
    }
  }

  close() {
    for (const statement of this.#statements.values()) finalize(statement);
    this.#sqlite.close();
  }
}
