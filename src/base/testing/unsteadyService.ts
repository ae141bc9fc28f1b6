import { expect } from 'vitest';

/** Returns a random function that gives the same numbers in every run. */
export function chanceOf(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return Math.floor((state / 2_147_483_648) * below);
  };
}

export const isOutdated = (failure: unknown): boolean => (failure as Error).message === 'outdated';

/** Returns a service that stores a value for several people. Some requests and some responses get lost. */
export function createUnsteadyService<Value, Change>(
  value: Value,
  apply: (value: Value, change: Change) => Value,
  chance: (below: number) => number,
) {
  const answers = new Map<string, { revision: number; value: Value }>();
  const service = {
    version: { revision: 1, value },
    isSteady: false,
    async send(change: Change, { revision }: { revision: number }, key: string) {
      const fate = service.isSteady ? 9 : chance(6);
      await Promise.resolve();
      if (fate === 0) throw new Error('offline');
      if (!answers.has(key)) {
        if (revision !== service.version.revision) throw new Error('outdated');
        service.version = { revision: revision + 1, value: apply(service.version.value, change) };
        answers.set(key, service.version);
      }
      if (fate === 1) throw new Error('offline');
      return answers.get(key)!;
    },
    /** Forgets all keys, as a restart does. */
    forgetAnswers: () => answers.clear(),
  };
  return service;
}

/** The words that somebody has written and deleted since their last save. */
interface Writing {
  written: string[];
  crossedOut: string[];
}

/** Records which words several people write and delete, and checks at the end that the text matches. */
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
    /** After a conflict, nobody can tell whether the deletion was saved before. */
    noteAtOdds({ crossedOut }: Writing): void {
      for (const word of crossedOut) doubtful.add(word);
    },
    /** Fails if a word is lost, doubled or restored. */
    expectKept(text: string): void {
      const found = text.split(/\W+/);
      expect(found).toHaveLength(new Set(found).size);
      const isGone = (word: string) => deleted.has(word) || doubtful.has(word);
      expect([...saved].filter((word) => !isGone(word) && !found.includes(word))).toEqual([]);
      expect(found.filter((word) => deleted.has(word))).toEqual([]);
    },
  };
}

/**
 * Lets several people act in random order without waiting for each other. At the end the service stops losing messages.
 */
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
