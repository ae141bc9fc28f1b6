import { storedText } from './stored.ts';
import { siteAnswers } from './siteAnswers.ts';

export interface ChunkReloadFlags {
  wasReloaded(name: string): boolean;
  /** Tells whether the mark was kept: a tab that cannot remember must never reload by itself. */
  markReloaded(name: string): boolean;
  clearReloaded(name: string): void;
  reload(): Promise<never>;
}

const holders = new Set<() => Promise<void>>();

/**
 * Registers who would lose something with the page: a reload for a missing module waits until they allow it. Gives the
 * end of that.
 */
export function holdReloads(untilAllowed: () => Promise<void>): () => void {
  holders.add(untilAllowed);
  return () => void holders.delete(untilAllowed);
}

const flagOf = (name: string) =>
  storedText(`vorlane.chunk-reload.${name}`, () => window.sessionStorage);

const wasReloaded = (name: string): boolean => flagOf(name).read() === '1';

export const chunkReloadFlags: ChunkReloadFlags = {
  wasReloaded,
  markReloaded(name) {
    flagOf(name).write('1');
    return wasReloaded(name);
  },
  clearReloaded: (name) => flagOf(name).remove(),
  async reload() {
    for (const untilAllowed of holders) await untilAllowed();
    window.location.reload();
    return new Promise(() => undefined);
  },
};

const chunkFailures = [
  'Failed to fetch dynamically imported module',
  'Importing a module script failed',
  'error loading dynamically imported module',
  'Unable to preload CSS',
  'ChunkLoadError',
  'Loading chunk',
];

export function isChunkLoadError(failure: unknown): boolean {
  const message = failure instanceof Error ? failure.message : String(failure);
  return chunkFailures.some((phrase) => message.includes(phrase));
}

/** Whether only a new page can have the module. Without a network, a reload would leave the user with no page at all. */
export const needsReload = (failure: unknown): boolean =>
  isChunkLoadError(failure) && globalThis.navigator?.onLine !== false;

/**
 * Loads a module on its first use. When a deployment has taken it away, the page reloads, once for each name and tab;
 * after that the failure reaches the caller.
 */
export async function loadWithChunkReload<Module>(
  name: string,
  importer: () => Promise<Module>,
  flags = chunkReloadFlags,
): Promise<Module> {
  try {
    const loaded = await importer();
    flags.clearReloaded(name);
    return loaded;
  } catch (failure) {
    if (!needsReload(failure) || !(await siteAnswers())) throw failure;
    if (flags.wasReloaded(name) || !flags.markReloaded(name)) throw failure;
    return flags.reload();
  }
}
