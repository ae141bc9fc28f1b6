import type { ApiGroup } from './apiGroup.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';

type Apis<Groups> = {
  [Name in keyof Groups]: Groups[Name] extends ApiGroup<infer Api> ? Api : never;
}[keyof Groups];

type AllOf<Union> = (Union extends unknown ? (member: Union) => void : never) extends (
  member: infer Intersection,
) => void
  ? Intersection
  : never;

type Method = (...inputs: unknown[]) => Promise<unknown>;

/** An object with all methods of all groups. The table loads at the first call, each group at the first call of its own. */
export function createFacade<Groups extends Record<string, ApiGroup>>(
  loadGroups: () => Promise<Groups>,
): AllOf<Apis<Groups>> {
  const loaded = new Map<ApiGroup, Promise<object>>();

  function load(group: ApiGroup): Promise<object> {
    const pending = loaded.get(group) ?? group.load();
    loaded.set(group, pending);
    pending.catch(() => loaded.delete(group));
    return pending;
  }

  async function call(name: string, inputs: unknown[]): Promise<unknown> {
    const isSameSession = sessionGuard();
    const groups = Object.values(await loadGroups());
    const group = groups.findLast(({ methods }) => methods.includes(name));
    if (!group) throw new Error(`No API group offers ${name}`);
    const api = (await load(group)) as Record<string, Method>;
    // Sent now, it would be a call of whoever has signed in meanwhile.
    if (!isSameSession()) throw sessionChanged();
    return api[name]!(...inputs);
  }

  const methods: Record<string, Method> = {};
  return new Proxy(methods, {
    get: (_, name: string) => (methods[name] ??= (...inputs) => call(name, inputs)),
  }) as AllOf<Apis<Groups>>;
}

const loadGroups = async () => (await import('./apiGroups.ts')).apiGroups;

/** The calls of every API group: `apiFacade.getMoment(id)`. Nothing of a group loads before its first call. */
export const apiFacade = createFacade(loadGroups);

/** Loads a group while its first call still has to wait for something else. */
export async function preloadApi(
  group: keyof Awaited<ReturnType<typeof loadGroups>>,
): Promise<void> {
  try {
    const groups = await loadGroups();
    await groups[group].load();
  } catch {
    // The call fails in the same way, and tells about it.
  }
}
