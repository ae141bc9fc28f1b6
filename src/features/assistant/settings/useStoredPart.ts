import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { type Loaded, useLoaded } from '#ui/status/useLoaded.ts';
import { useAssistantStore } from './assistantStore.ts';

const loaders = {
  routines: 'loadRoutines',
  skills: 'loadSkills',
  library: 'loadLibrary',
  memory: 'loadMemory',
} as const;

type Part = keyof typeof loaders;
type StoredPart<Name extends Part> = ReturnType<typeof useAssistantStore.getState>[Name];

/** Returns a part of the assistant store. The part is loaded again each time the component is mounted. */
export function useStoredPart<Name extends Part>(
  name: Name,
): Omit<Loaded<StoredPart<Name>>, 'replace'> {
  const value = useAssistantStore((store) => store[name]);
  const load = useAssistantStore((store) => store[loaders[name]]);
  const { loading, error, reload, refresh } = useLoaded(name, () => load(true) as Promise<unknown>);
  // Don't refresh while the user is typing. If the edited item was deleted elsewhere, the typed text would disappear.
  useRevalidation(refresh, { canRefresh: isNobodyWriting });
  return { value, loading, error, reload };
}
