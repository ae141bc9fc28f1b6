import { useMemo } from 'react';
import { useRelations } from './useRelations.ts';

/** Returns the descriptions of the people around the user, by relation id. */
export function useRelationDescriptions(): Partial<Record<string, string>> {
  const { value } = useRelations();
  return useMemo(
    () =>
      Object.fromEntries(
        (value ?? []).map(({ relation_id, description = '' }) => [relation_id, description]),
      ),
    [value],
  );
}
