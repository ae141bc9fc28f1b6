import { loadWithChunkReload, needsReload } from '#base/chunkReload.ts';
import { importModule } from '#base/importModule.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { HttpFailure, sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';

type Call = (...inputs: never[]) => Promise<unknown>;

/** The exports of a module that are calls. */
type CallsOf<Module> = {
  [Name in keyof Module as Module[Name] extends Call ? Name : never]: Module[Name];
};

/** Browsers have no timeout of their own for loading a module over a dead connection. */
const loadTimeoutMs = 30_000;

const loaders = new WeakMap<object, () => Promise<unknown>>();

/**
 * Returns the calls of a feature. Their module loads at the first call:
 *
 *     export const momentsApi = lazyApi(() => import('./calls.ts'));
 */
export function lazyApi<Module extends object>(load: () => Promise<Module>): CallsOf<Module> {
  let loading: Promise<Module> | undefined;
  function loadOnce(): Promise<Module> {
    if (loading) return loading;
    loading = importModule(load);
    loading.catch(() => (loading = undefined));
    return loading;
  }

  /** Throws the error. If a deployment has removed the module, also reloads the page. */
  function renewPage(failure: unknown): never {
    // The text of `load` contains the module's path. It serves as a key, so that the page reloads only once for each
    // module.
    if (needsReload(failure)) loadWithChunkReload(String(load), load).catch(() => {});
    throw failure;
  }

  async function call(name: string, inputs: never[]): Promise<unknown> {
    const isSameSession = sessionGuard();
    const calls = await withSoftTimeout(loadOnce().catch(renewPage), loadTimeoutMs);
    if (!calls) throw new HttpFailure(`timeout of ${loadTimeoutMs}ms exceeded`, 'ECONNABORTED');
    // Don't send the call now: another user may have signed in while the module was loading.
    if (!isSameSession()) throw sessionChanged();
    return (calls as Record<string, Call>)[name]!(...inputs);
  }

  const calls: Record<string, Call> = {};
  const api = new Proxy(calls, {
    get: (_, name: string) => (calls[name] ??= (...inputs) => call(name, inputs)),
  }) as CallsOf<Module>;
  loaders.set(api, loadOnce);
  return api;
}

/** Loads the module of the calls before the first call. */
export async function preloadApi(api: object): Promise<void> {
  try {
    await loaders.get(api)!();
  } catch {
    // Ignore the error here: the first call will fail in the same way and report it.
  }
}
