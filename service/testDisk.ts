import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { vi } from 'vitest';

const changes = ['appendFileSync', 'renameSync', 'rmSync', 'writeFileSync', 'writeSync'] as const;

/**
 * Runs `work`, and calls the listener before each change of a file. If the listener throws, the change fails with the
 * same error.
 */
export async function watchDisk(listener: (change: string) => void, work: () => Promise<unknown>) {
  let isInside = false;
  const spies = changes.map((name) => {
    const change = fs[name] as (...values: unknown[]) => unknown;
    return vi.spyOn(fs, name).mockImplementation((...values: unknown[]) => {
      // Call the listener only for the outermost change, because these functions may call each other.
      if (isInside) return change(...values);
      isInside = true;
      try {
        listener(name);
        return change(...values);
      } finally {
        isInside = false;
      }
    });
  });
  syncBuiltinESMExports();
  try {
    await work();
  } finally {
    for (const spy of spies) spy.mockRestore();
    syncBuiltinESMExports();
  }
}
