import { importModule } from './importModule.ts';
import { isSiteReachable } from './isSiteReachable.ts';
import { untilReloadAllowed } from './reloadHolds.ts';
import { storedText } from './stored.ts';
import { thrownMessage } from './thrownMessage.ts';

export interface ChunkReloadFlags {
  wasReloaded(name: string): boolean;
  /**
   * Stores that this tab has reloaded for the module. Returns false if storing fails. The tab must not reload in that
   * case, or it could reload forever.
   */
  markReloaded(name: string): boolean;
  clearReloaded(name: string): void;
  reload(): Promise<never>;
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
    await untilReloadAllowed();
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
  const message = thrownMessage(failure);
  return chunkFailures.some((phrase) => message.includes(phrase));
}

/**
 * Whether the page should reload because a module is missing. Returns false without a network, because the reload would
 * leave the user without any page.
 */
export const needsReload = (failure: unknown): boolean =>
  isChunkLoadError(failure) && globalThis.navigator?.onLine !== false;

/**
 * Loads a module on its first use. If a deployment has removed the module, the page reloads, but only once for each
 * name and tab. Later failures are thrown.
 */
export async function loadWithChunkReload<Module>(
  name: string,
  importer: () => Promise<Module>,
  flags = chunkReloadFlags,
): Promise<Module> {
  async function load(): Promise<Module> {
    const loaded = await importModule(importer);
    flags.clearReloaded(name);
    return loaded;
  }
  try {
    return await load();
  } catch (failure) {
    if (!needsReload(failure) || !(await isSiteReachable())) throw failure;
  }
  try {
    // The first attempt may have failed because the network was only just coming back, so try once more.
    return await load();
  } catch (failure) {
    if (!needsReload(failure) || flags.wasReloaded(name) || !flags.markReloaded(name))
      throw failure;
    return flags.reload();
  }
}
