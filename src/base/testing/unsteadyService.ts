/** Numbers that are the same in every run. */
export function chanceOf(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return Math.floor((state / 2_147_483_648) * below);
  };
}

export const isOutdated = (failure: unknown): boolean => (failure as Error).message === 'outdated';

/** Keeps a value for several people. Some requests and answers are lost on their way. */
export function createUnsteadyService<Value, Change>(
  value: Value,
  apply: (value: Value, change: Change) => Value,
  chance: (below: number) => number,
) {
  const known = new Set<string>();
  const service = {
    version: { revision: 1, value },
    isSteady: false,
    async send(change: Change, { revision }: { revision: number }, key: string) {
      const fate = service.isSteady ? 9 : chance(6);
      await Promise.resolve();
      if (fate === 0) throw new Error('offline');
      if (!known.has(key)) {
        if (revision !== service.version.revision) throw new Error('outdated');
        service.version = { revision: revision + 1, value: apply(service.version.value, change) };
        known.add(key);
      }
      if (fate === 1) throw new Error('offline');
      // Whoever asks again is told how it is by now.
      return service.version;
    },
  };
  return service;
}
