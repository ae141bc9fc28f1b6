import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Calls `measure` with a new folder, and deletes the folder afterwards. */
export async function withFolder<Result>(
  measure: (folder: string) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  try {
    return await measure(folder);
  } finally {
    await rm(folder, { recursive: true, maxRetries: 10 });
  }
}
