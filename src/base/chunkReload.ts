import { importModule } from './importModule.ts';
import { createListeners } from './listeners.ts';
import { thrownMessage } from './thrownMessage.ts';
import { storedText } from './stored.ts';
import { isSiteReachable } from './isSiteReachable.ts';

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

/** The reasons for a delayed reload that the page shows to the user. */
type HoldReason = 'recording';

interface Hold {
  /** Whether a reload would lose something now. */
  isNeeded(): boolean;
  untilFree(): Promise<void>;
  reason?: HoldReason;
}

const holds = new Set<Hold>();

/**
 * Delays the automatic reload after a new deployment while it would lose something, such as a recording. Returns a
 * function that removes the hold.
 */
export function holdReloads(hold: Hold): () => void {
  holds.add(hold);
  return () => void holds.delete(hold);
}

/** Whether a reload would have to wait for the end of a recording. */
export const isHeldByRecording = (): boolean =>
  [...holds].some((hold) => hold.reason === 'recording' && hold.isNeeded());

let awaited: HoldReason | undefined;
const waits = createListeners();

/** Why a pending reload is delayed. */
export const reloadWait = { reason: () => awaited, follow: waits.add };

function waitFor(reason?: HoldReason): void {
  awaited = reason;
  waits.tell();
}

/**
 * Waits until no hold delays the reload. All holds are checked again after each wait, because another hold may have
 * become necessary.
 */
async function untilAllAllow(): Promise<void> {
  let allowing: Hold | undefined;
  const nextWait = () => {
    for (const hold of holds) {
      if (hold === allowing || !hold.isNeeded()) continue;
      allowing = hold;
      waitFor(hold.reason);
      return hold.untilFree();
    }
    return undefined;
  };
  for (let wait = nextWait(); wait; wait = nextWait()) await wait;
  waitFor();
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
    await untilAllAllow();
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
