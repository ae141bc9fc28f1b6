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

/** Writes a file to the disk, so that it survives a power failure. */
export const flushFile = (file: string) => flush(file, 'r+');

/** Writes a file to the disk without blocking the service, because a long recording takes a while. */
export async function flushLargeFile(file: string) {
  const handle = await open(file, 'r+');
  await handle.sync().finally(() => handle.close());
}

/**
 * Writes the file names of a folder to the disk. Needed after a file was created or renamed. Windows does this by
 * itself.
 */
export function flushFolder(folder: string) {
  if (process.platform !== 'win32') flush(folder, 'r');
}
