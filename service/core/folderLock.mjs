// Plain JavaScript: `npm start` asks here before the packages are installed.
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';

const noteIn = (folder) => join(folder, 'service.json');

const readNote = (folder) =>
  existsSync(noteIn(folder)) ? readFileSync(noteIn(folder), 'utf8') : undefined;

/** Another service keeps its things in the folder. */
export class FolderInUse extends Error {}

/** Refuses a folder in which a running service writes: each would overwrite what the other keeps. */
export async function expectUnlocked(folder) {
  const port = await portOfOwner(folder);
  if (port) throw new FolderInUse(`Vorlane is at http://localhost:${port} already`);
}

/** Only an owner that lives and listens counts: a crash leaves its note behind, and its number goes to others. */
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
    // Another service that starts may have taken the folder meanwhile.
    if (readNote(folder) === note) unlockFolder(folder);
    return undefined;
  }
}

/** Takes the folder, unless another service that starts at the same moment was faster. */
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
