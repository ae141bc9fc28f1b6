import { loadWithChunkReload, needsReload } from '#base/chunkReload.ts';
import { HttpFailure, sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';

type Call = (...inputs: never[]) => Promise<unknown>;

/** The calls among all that a module exports. */
type CallsOf<Module> = {
  [Name in keyof Module as Module[Name] extends Call ? Name : never]: Module[Name];
};

/** No browser ends by itself what it loads over a connection that has gone silent. In milliseconds. */
const patience = 30_000;

const loaders = new WeakMap<object, () => Promise<unknown>>();

/**
 * The calls of a feature, which load when the first of them is made:
 *
 *     export const momentsApi = lazyApi(() => import('./calls.ts'));
 */
export function lazyApi<Module extends object>(load: () => Promise<Module>): CallsOf<Module> {
  let loading: Promise<Module> | undefined;
  function loadOnce(): Promise<Module> {
    if (loading) return loading;
    loading = load();
    loading.catch(() => (loading = undefined));
    return loading;
  }

  /** After a deployment only a new page has them. It may have to wait for the user; whoever made the call does not. */
  function renewPage(failure: unknown): never {
    // What loads them names their file, and so does the mark that keeps the page from reloading for them again.
    if (needsReload(failure)) loadWithChunkReload(String(load), load).catch(() => {});
    throw failure;
  }

  async function call(name: string, inputs: never[]): Promise<unknown> {
    const isSameSession = sessionGuard();
    const calls = await withSoftTimeout(loadOnce().catch(renewPage), patience);
    if (!calls) throw new HttpFailure(`timeout of ${patience}ms exceeded`, 'ECONNABORTED');
    // Sent now, it would be a call of whoever has signed in meanwhile.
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

/** Loads the calls while the first of them still has to wait for something else. */
export async function preloadApi(api: object): Promise<void> {
  try {
    await loaders.get(api)!();
  } catch {
    // The call fails in the same way, and tells about it.
  }
}
