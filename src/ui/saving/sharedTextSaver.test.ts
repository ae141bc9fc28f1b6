/*
 * Tests how several editors of one text merge, refuse and repeat their saves. Two tests follow
 * fixed steps with two editors, one calls `save` directly against a service that refuses each
 * request, and the last lets three people edit at random for each seed. Editors opened on the same
 * service share its stored version, while each keeps its own text and autosave. In the random
 * test, each person's lists of words go to the word book when a save succeeds or conflicts, and
 * are judged against the final text.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  chanceOf,
  createUnsteadyService,
  createWordBook,
  isOutdated,
  playAtRandom,
} from '#base/testing/unsteadyService.ts';
import { createAutosave } from './autosave.ts';
import { createSharedTextSaver } from './sharedTextSaver.ts';

/**
 * `revision` has to rise by one per stored change, because `save` takes an answer at basis plus
 * one as proof that nobody saved in between.
 */
interface Page {
  revision: number;
  value: string;
}

const createService = (chance: (below: number) => number) =>
  createUnsteadyService<string, string>('start', (_, text) => text, chance);

type Service = ReturnType<typeof createService>;

function open(service: Service) {
  let text = service.version.value;
  const autosave = createAutosave({
    ...createSharedTextSaver<Page, string>({
      opened: service.version,
      textOf: ({ value }) => value,
      revisionOf: ({ revision }) => revision,
      changeFor: (_, written) => written,
      send: service.send,
      isOutdated,
      readNewest: async () => service.version,
    }),
    readValue: () => text,
    // Merged text counts as a change, like typed text. The callback may run only after
    // `createAutosave` has returned, because it uses `autosave`.
    showValue(value) {
      text = value;
      autosave.changed();
    },
  });
  autosave.prime(text);
  return {
    ...autosave,
    read: () => text,
    write(next: string) {
      text = next;
      autosave.changed();
    },
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('merges the paragraphs that two people add at the end, also while they continue to write', async () => {
  const service = createService(() => 9);
  const [ann, bea] = [open(service), open(service)];
  ann.write('start\n\nAnn');
  bea.write('start\n\nBea');
  await ann.flush();
  await bea.flush();
  ann.write('start\n\nAnn writes on');
  await ann.flush();
  await bea.pullChanges();
  const all = 'start\n\nAnn writes on\n\nBea';
  expect([ann.read(), bea.read(), service.version.value]).toEqual([all, all, all]);
});

// Both replace 'start', so 'begin' and 'stop' can't be merged. The second flush fails, and each
// text stays where it was.
test('reports a conflict if two people change the same paragraph, and overwrites nothing', async () => {
  const service = createService(() => 9);
  const [ann, bea] = [open(service), open(service)];
  ann.write('begin');
  bea.write('stop');
  await ann.flush();
  expect(await bea.flush()).toBe(false);
  expect([bea.status.getState(), bea.read(), service.version.value]).toEqual([
    'conflict',
    'stop',
    'begin',
  ]);
});

test("doesn't send a rejected text again while the stored text can't be read", async () => {
  const keys: string[] = [];
  const { save } = createSharedTextSaver<Page, string>({
    opened: { revision: 1, value: 'start' },
    textOf: ({ value }) => value,
    revisionOf: ({ revision }) => revision,
    changeFor: (_, text) => text,
    async send(_text, _version, key) {
      keys.push(key);
      throw new Error('outdated');
    },
    isOutdated: () => true,
    readNewest: () => Promise.reject(new Error('offline')),
  });
  for (const text of ['one', 'two', 'three']) expect(await save(text)).toBe('error');
  // Each refused request must leave the queue. If 'one' stayed in it, saving 'two' would send its
  // key again, giving three keys but only two different ones.
  expect(new Set(keys).size).toBe(keys.length);
});

test.each(Array.from({ length: 100 }, (_, seed) => seed))(
  'loses, doubles and restores no word while three people write and requests get lost (%i)',
  async (seed) => {
    const chance = chanceOf(seed);
    const service = createService(chance);
    const words = createWordBook();
    const people = Array.from({ length: 3 }, () => ({
      page: open(service),
      written: [] as string[],
      crossedOut: [] as string[],
    }));
    type Person = (typeof people)[0];

    function change(person: Person): void {
      const paragraphs = person.page.read().split('\n\n');
      const place = chance(paragraphs.length);
      const way = chance(5);
      // With two paragraphs or fewer, a draw of 0 appends a word instead, so the text never runs
      // out of paragraphs.
      if (way === 0 && paragraphs.length > 2) {
        const [gone] = paragraphs.splice(place, 1);
        person.crossedOut.push(...gone!.split(' '));
      } else {
        const word = words.newWord();
        if (way < 3) paragraphs.splice(way === 1 ? place : paragraphs.length, 0, word);
        else paragraphs[place] += ` ${word}`;
        person.written.push(word);
      }
      person.page.write(paragraphs.join('\n\n'));
    }
    async function save(person: Person): Promise<void> {
      // Copies the lists, because words written while the flush is running aren't part of what it
      // saved.
      const sent = { written: [...person.written], crossedOut: [...person.crossedOut] };
      if (await person.page.flush()) words.noteSaved(sent);
      else if (person.page.conflicted()) {
        // Must come before the lists are replaced below. After a mere error they stay, so a later
        // save still accounts for them.
        words.noteAtOdds(person);
        // After a conflict, the person loads the latest version, and is offered their own text.
        Object.assign(person, { page: open(service), written: [], crossedOut: [] });
      }
    }

    await playAtRandom(people, service, chance, (person) => {
      const way = chance(4);
      if (way < 2) return change(person);
      return way === 2 ? save(person) : person.page.pullChanges();
    });
    for (const _round of [1, 2]) for (const person of people) await save(person);
    // The last person's save may have added text that the others haven't seen, so everyone pulls
    // before the pages are compared.
    for (const { page } of people) await page.pullChanges();

    const text = service.version.value;
    expect(people.map(({ page }) => page.read())).toEqual([text, text, text]);
    words.expectKept(text);
  },
);
