/*
 * Runs autosave together with the shared saver against a simulated service, on fake timers. `open`
 * stands for one person's editor: it holds the text, and passes each version that is sent or
 * loaded to a `tab` object, which several editors may share. The first tests follow fixed stories
 * of merging, conflicts and lost answers. The last one lets three people act at random for a
 * hundred seeds and keeps account of each word, so that the stored text can be checked at the end.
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
import { mergeParagraphs } from './mergeParagraphs.ts';
import { createSharedSaver } from './sharedSaver.ts';

interface Page {
  revision: number;
  value: string;
}

/**
 * A test decides the fate of requests through `chance`, either with fixed numbers or with a
 * generator that depends on a seed.
 */
const createService = (chance: (below: number) => number) =>
  createUnsteadyService<string, string>('start', (_, text) => text, chance);

type Service = ReturnType<typeof createService>;

/** Opens the editor of a note. All editors on a page know the versions that one of them has sent or loaded. */
function open(service: Service, tab = { shown: service.version }) {
  let text = service.version.value;
  function show(version: Page): Page {
    // Answers can arrive out of order, so `shown` only moves forward. If it holds revision 3 and
    // revision 2 arrives, it stays at 3, but the caller still gets revision 2.
    if (version.revision > tab.shown.revision) tab.shown = version;
    return version;
  }
  const autosave = createAutosave({
    ...createSharedSaver<Page, string>({
      opened: service.version,
      valueOf: ({ value }) => value,
      revisionOf: ({ revision }) => revision,
      merge: mergeParagraphs,
      send: async (...change) => show(await service.send(...change)),
      isOutdated,
      readNewest: async () => show(service.version),
      latest: () => tab.shown,
    }),
    readValue: () => text,
  });
  autosave.prime(text);
  return {
    ...autosave,
    read: () => text,
    write(next: string) {
      // Must come before `changed()`, because autosave reads the text through `readValue`.
      text = next;
      autosave.changed();
    },
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('saves the paragraphs that two people add at the end, and notices that an editor lacks one of them', async () => {
  const service = createService(() => 9);
  const [ann, bea] = [open(service), open(service)];
  expect(await ann.isReplaced()).toBe(false);
  ann.write('start\n\nAnn');
  bea.write('start\n\nBea');
  await ann.flush();
  expect(await ann.isReplaced()).toBe(false);
  await bea.flush();
  ann.write('start\n\nAnn writes on');
  // Bea's paragraph is stored by now, but Ann has text that isn't saved yet, so her editor must
  // not count as replaced.
  expect(await ann.isReplaced()).toBe(false);
  await ann.flush();
  expect(service.version.value).toBe('start\n\nAnn writes on\n\nBea');
  // Ann's editor lacks Bea's paragraph, and Bea's lacks Ann's.
  expect(await Promise.all([ann, bea].map((each) => each.isReplaced()))).toEqual([true, true]);
});

test('reports a conflict if two people change the same paragraph, and overwrites nothing', async () => {
  const service = createService(() => 9);
  const [ann, bea] = [open(service), open(service)];
  ann.write('begin');
  bea.write('stop');
  await ann.flush();
  expect(await bea.flush()).toBe(false);
  // Bea keeps her own text in the editor, while the service keeps Ann's.
  expect([bea.status.getState(), bea.read(), service.version.value]).toEqual([
    'conflict',
    'stop',
    'begin',
  ]);
});

test('after another editor of the page has saved, the next change is accepted at once', async () => {
  const service = createService(() => 9);
  const send = vi.spyOn(service, 'send');
  const tab = { shown: service.version };
  const [first, second] = [open(service, tab), open(service, tab)];
  first.write('start\n\nFirst');
  second.write('start\n\nSecond');
  await first.flush();
  await second.flush();
  expect(service.version.value).toBe('start\n\nFirst\n\nSecond');
  // One request for each editor. The second one learns the first one's version through `tab`, so
  // it can merge before sending and needs no rejected attempt.
  expect(send).toHaveBeenCalledTimes(2);
});

test('after a lost response, the user can write on in the same paragraph, even if the service has forgotten the request', async () => {
  // One number is taken at a time: with 1 the first flush fails, and the later requests get 9. The
  // stored text already contains “start here”, which must not look like another person's change.
  const fates = [1, 9, 9];
  const service = createService(() => fates.shift()!);
  const page = open(service);
  page.write('start here');
  expect(await page.flush()).toBe(false);
  service.forgetAnswers();
  page.write('start here and now');
  expect(await page.flush()).toBe(true);
  expect(service.version.value).toBe('start here and now');
});

test("doesn't send a rejected text again while the stored text can't be read", async () => {
  const keys: string[] = [];
  const { save } = createSharedSaver<Page, string>({
    opened: { revision: 1, value: 'start' },
    valueOf: ({ value }) => value,
    revisionOf: ({ revision }) => revision,
    async send(_text, _version, key) {
      keys.push(key);
      throw new Error('outdated');
    },
    isOutdated: () => true,
    readNewest: () => Promise.reject(new Error('offline')),
  });
  for (const text of ['one', 'two', 'three']) expect(await save(text)).toBe('error');
  // No key may occur twice, neither within one save nor across the three.
  expect(new Set(keys).size).toBe(keys.length);
});

test.each(Array.from({ length: 100 }, (_, seed) => seed))(
  'loses, doubles and restores no word while three people write and requests get lost (%i)',
  async (seed) => {
    const chance = chanceOf(seed);
    const service = createService(chance);
    const words = createWordBook();
    // Even seeds write paragraphs, odd seeds write list items.
    const separator = seed % 2 === 0 ? '\n\n' : '\n- ';
    const tab = { shown: service.version };
    // The first two people share a tab. For the third, `undefined` makes `open` create a separate
    // one.
    const people = [tab, tab, undefined].map((sharedTab) => ({
      sharedTab,
      page: open(service, sharedTab),
      written: [] as string[],
      crossedOut: [] as string[],
    }));
    type Person = (typeof people)[0];

    function change(person: Person): void {
      const paragraphs = person.page.read().split(separator);
      const place = chance(paragraphs.length);
      // 0 removes a paragraph, 1 inserts one at `place`, 2 appends one, and 3 or 4 add a word to
      // an existing one. With two paragraphs or fewer, 0 appends as well, so the text never
      // becomes empty.
      const way = chance(5);
      if (way === 0 && paragraphs.length > 2) {
        const [gone] = paragraphs.splice(place, 1);
        // A paragraph may have grown to several words, and each of them counts as crossed out.
        person.crossedOut.push(...gone!.split(' '));
      } else {
        const word = words.newWord();
        if (way < 3) paragraphs.splice(way === 1 ? place : paragraphs.length, 0, word);
        else paragraphs[place] += ` ${word}`;
        person.written.push(word);
      }
      person.page.write(paragraphs.join(separator));
    }
    function openLatest(person: Person): void {
      const page = open(service, person.sharedTab);
      // Both lists describe only what was done in the current editor, so they start empty with the
      // new one.
      Object.assign(person, { page, written: [], crossedOut: [] });
    }
    async function save(person: Person): Promise<void> {
      // Copied before the flush, because the person can write on while it is pending, and those
      // words must not be noted as saved. If the flush fails without a conflict, nothing is noted
      // and the lists are kept for a later save.
      const sent = { written: [...person.written], crossedOut: [...person.crossedOut] };
      if (await person.page.flush()) words.noteSaved(sent);
      else if (person.page.conflicted()) {
        words.noteAtOdds(person);
        // After a conflict, the person loads the latest version, and is offered their own text.
        openLatest(person);
      }
    }

    await playAtRandom(people, service, chance, async (person) => {
      const way = chance(4);
      if (way < 2) return change(person);
      if (way === 2) return save(person);
      // Remembered because `person.page` can be exchanged during the wait below.
      const { page } = person;
      // The person may have gone on writing just before the answer.
      if (!(await page.isReplaced()) || person.page !== page || page.unsaved()) return;
      // Must come before `openLatest`, which empties the lists.
      words.noteSaved(person);
      openLatest(person);
    });
    // Saves what is still unsaved, one person after the other, before the stored text is compared
    // with the account of the words.
    for (const person of people) await save(person);
    words.expectKept(service.version.value);
  },
);
