import { useCallback, useState } from 'react';

/** Returns the ids of the items that are being changed, and a function that runs a change of one item. */
export function useBusyIds<Id extends string | number>() {
  const [busyIds, setBusyIds] = useState<readonly Id[]>([]);
  const whileBusy = useCallback(
    async <Result>(id: Id, change: () => Promise<Result>): Promise<Result> => {
      setBusyIds((ids) => [...ids, id]);
      try {
        return await change();
      } finally {
        setBusyIds((ids) => ids.filter((each) => each !== id));
      }
    },
    [],
  );
  return [busyIds, whileBusy] as const;
}
