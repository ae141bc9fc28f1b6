// This file is plain JavaScript, because `npm start` uses it before the packages are installed.
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';

const noteIn = (folder) => join(folder, 'service.json');

const readNote = (folder) =>
  existsSync(noteIn(folder)) ? readFileSync(noteIn(folder), 'utf8') : undefined;

/** Thrown if another service uses the data folder. */
export class FolderInUse extends Error {}

/** Throws if another service uses the data folder. Two services would overwrite each other's data. */
export async function expectUnlocked(folder) {
  const port = await portOfOwner(folder);
  if (port) throw new FolderInUse(`Vorlane is at http://localhost:${port} already`);
}

/**
 * Returns the port of the service that uses the folder, or undefined. After a crash, the lock file stays, and its
 * process id may belong to another program by now. So also checks whether the port accepts connections.
 */
async function portOfOwner(folder) {
  const note = readNote(folder);
  if (note === undefined) return undefined;
  try {
    const { pid, port } = JSON.parse(note);
    process.kill(pid, 0);
    const connection = connect(port, '127.0.0.1');
    await once(connection, 'connect');
    connection.destroy();
    return port;
  } catch {
    // Another service that starts at the same time may have locked the folder since this one read the lock file.
    if (readNote(folder) === note) unlockFolder(folder);
    return undefined;
  }
}

/** Locks the folder. Throws if another service that starts at the same time was faster. */
export function lockFolder(folder, port) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  try {
    writeFileSync(noteIn(folder), JSON.stringify({ pid: process.pid, port }), { flag: 'wx' });
  } catch (failure) {
    if (failure.code !== 'EEXIST') throw failure;
    throw new FolderInUse('Vorlane is starting already');
  }
}

export function unlockFolder(folder) {
  rmSync(noteIn(folder), { force: true });
}
