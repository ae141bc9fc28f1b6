import { closeSync, fsyncSync, openSync } from 'node:fs';
import { open } from 'node:fs/promises';

function flush(path: string, flags: string) {
  const descriptor = openSync(path, flags);
  try {
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}

/** What the file holds outlives a power cut from now on. */
export const flushFile = (file: string) => flush(file, 'r+');

/** The same, while others have their turns: a long recording takes a while. */
export async function flushLargeFile(file: string) {
  const handle = await open(file, 'r+');
  await handle.sync().finally(() => handle.close());
}

/** The same for the names in a folder: a new file, or one that takes another's place. Windows flushes them itself. */
export function flushFolder(folder: string) {
  if (process.platform !== 'win32') flush(folder, 'r');
}
