import { expect } from 'vitest';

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

/** What somebody has done since their last save. */
interface Writing {
  written: string[];
  crossedOut: string[];
}

/** Notes what should become of the words that several people write and delete. */
export function createWordBook() {
  let count = 0;
  const saved = new Set<string>();
  const deleted = new Set<string>();
  const doubtful = new Set<string>();
  return {
    newWord: () => `w${(count += 1)}`,
    noteSaved({ written, crossedOut }: Writing): void {
      for (const word of written) saved.add(word);
      for (const word of crossedOut) deleted.add(word);
    },
    /** Nobody knows whether a deletion was saved before its writer and another one were at odds. */
    noteAtOdds({ crossedOut }: Writing): void {
      for (const word of crossedOut) doubtful.add(word);
    },
    /** No word is lost, doubled or brought back. */
    expectKept(text: string): void {
      const found = text.split(/\s+/);
      expect(found).toHaveLength(new Set(found).size);
      const isGone = (word: string) => deleted.has(word) || doubtful.has(word);
      expect([...saved].filter((word) => !isGone(word) && !found.includes(word))).toEqual([]);
      expect(found.filter((word) => deleted.has(word))).toEqual([]);
    },
  };
}

/** Lets people act at random, none of whom waits for the others, until the service has become steady. */
export async function playAtRandom<Person>(
  people: Person[],
  service: { isSteady: boolean },
  chance: (below: number) => number,
  act: (person: Person) => Promise<void> | void,
): Promise<void> {
  const underWay: (Promise<void> | void)[] = [];
  for (let step = 0; step < 60; step += 1) {
    underWay.push(act(people[chance(people.length)]!));
    for (let pause = chance(6); pause > 0; pause -= 1) await Promise.resolve();
  }
  await Promise.all(underWay);
  service.isSteady = true;
}
