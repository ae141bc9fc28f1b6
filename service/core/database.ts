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
 * A database in one file, which no other process may open. Written data survives a crash and a power failure. A closed
 * database ignores changes and finds nothing, because some work may still be running.
 */
export class Database {
  readonly #sqlite;
  readonly #statements = new Map<string, Statement>();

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
      // SQLite would throw the error again at the next use of this statement, so prepare a new one then.
      this.#statements.delete(sql);
      finalize(statement);
      throw failure;
    }
  }

  /** Runs a statement. Returns the number of changed rows. */
  run(sql: string, ...values: Value[]): number {
    if (!this.#sqlite.isOpen) return 0;
    return this.#prepared(sql, (statement) => statement.run(values)).changes;
  }

  all<Row>(sql: string, ...values: Value[]) {
    if (!this.#sqlite.isOpen) return [];
    return this.#prepared(sql, (statement) => statement.all(values)) as Row[];
  }

  /** Runs the work in one transaction. If it throws, nothing is changed. */
  transact<Result>(work: () => Result): Result {
    if (!this.#sqlite.isOpen || this.#sqlite.inTransaction) return work();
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

  /**
   * Writes all changes from the write-ahead log to the database file. Empties the log, because it may contain deleted
   * data.
   */
  emptyLog() {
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
    if (!this.#sqlite.isOpen) return;
    for (const statement of this.#statements.values()) finalize(statement);
    this.#sqlite.close();
  }
}
