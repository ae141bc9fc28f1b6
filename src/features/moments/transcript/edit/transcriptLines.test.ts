/*
 * Runs the conversion and merging of transcript lines against a simulated service whose requests
 * can fail. Each simulated person opens a version, changes rows and saves them through a shared
 * saver, which merges, sends edits and notes the ids of new lines. The random test keeps account
 * of single words and compares them with the final text, while the last test replays one fixed
 * course of a lost response and two later savers.
 */
import { expect, test } from 'vitest';
import {
  chanceOf,
  createUnsteadyService,
  createWordBook,
  isOutdated,
  playAtRandom,
} from '#base/testing/unsteadyService.ts';
import type {
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { createSharedSaver } from '#ui/saving/sharedSaver.ts';
import { type Line, mergeTranscriptLines, transcriptLines } from './transcriptLines.ts';

type Segments = EditableTranscriptSegment[];

const segment = (segment_id: string, text = segment_id): EditableTranscriptSegment => ({
  segment_id,
  text,
  start_ms: 0,
  origin: 'generated',
});

let ids = 0;
const edited = (segments: Segments, edits: TranscriptEditInput[]): Segments =>
  edits.reduce((before, edit) => {
    // New lines have no id, so they get -1 here and fall through to the insert. A delete must name
    // an existing segment, because -1 would remove the last one.
    const index = before.findIndex(({ segment_id }) => segment_id === edit.segment_id);
    if (edit.kind === 'delete') return before.toSpliced(index, 1);
    if (index >= 0) return before.with(index, segment(edit.segment_id!, edit.text));
    // Without a line above, this is -1, so the new segment goes to index 0.
    const above = before.findIndex(({ segment_id }) => segment_id === edit.after_segment_id);
    return before.toSpliced(above + 1, 0, segment(`new-${(ids += 1)}`, edit.text));
  }, segments);

const createService = (chance: (below: number) => number) =>
  createUnsteadyService(
    ['a', 'b', 'c', 'd'].map((id) => segment(id)),
    edited,
    chance,
  );

type Service = ReturnType<typeof createService>;

/** Simulates the editor for all lines of one person, from its opening to the next save. */
function open(service: Service, opened = service.version) {
  const segmentsOf = ({ value }: typeof opened) => ({ segments: value });
  // These functions share one map from row keys to the ids of added lines, so a page must keep
  // using the same set for all its saves.
  const { linesOf, storedLines, editsFor, noteAdded } = transcriptLines(segmentsOf(opened));
  let answer = opened;
  // Keyed by line, so a merge that runs again replaces a refused text and doesn't list it twice.
  const refused = new Map<string, string>();
  const { save } = createSharedSaver<typeof opened, Line[]>({
    opened,
    valueOf: (version) => storedLines(segmentsOf(version)),
    revisionOf: ({ revision }) => revision,
    merge: (...versions) =>
      mergeTranscriptLines(versions, ({ key, text }) => refused.set(key, text)),
    // If the request fails, neither `answer` nor the noted ids change, and the page can save again
    // from the same state.
    async send(lines, version, key) {
      answer = await service.send(editsFor(segmentsOf(version), lines), version, key);
      noteAdded(lines, segmentsOf(version), segmentsOf(answer));
      return answer;
    },
    isOutdated,
    readNewest: async () => service.version,
  });
  return {
    rows: storedLines(segmentsOf(opened)),
    save: (rows: Line[]) => save(linesOf(rows)).catch(() => 'error' as const),
    answer: () => answer,
    refused: () => [...refused.values()],
  };
}

test.each(Array.from({ length: 100 }, (_, seed) => seed))(
  'loses, doubles or restores no word while three people edit the lines and requests fail at random (%i)',
  async (seed) => {
    const chance = chanceOf(seed);
    const service = createService(chance);
    const words = createWordBook();
    const begin = (page = open(service)) => ({
      page,
      written: [] as string[],
      crossedOut: [] as string[],
      isSaving: false,
    });
    const people = [begin(), begin(), begin()];
    type Person = (typeof people)[0];

    function change({ page, written, crossedOut, isSaving }: Person): void {
      const place = chance(page.rows.length);
      const row = page.rows[place];
      // The lines can't be edited while they are being saved.
      if (!row || isSaving) return;
      // 0 deletes the line, 1 and 2 insert a new line above it, and 3 and 4 append a word to it.
      const way = chance(5);
      if (way === 0) {
        crossedOut.push(...row.text.split(' '));
        page.rows = page.rows.toSpliced(place, 1);
        return;
      }
      const word = words.newWord();
      written.push(word);
      page.rows =
        way < 3
          ? page.rows.toSpliced(place, 0, { key: `row-${word}`, text: word })
          : page.rows.with(place, { ...row, text: `${row.text} ${word}` });
    }
    async function save(person: Person): Promise<void> {
      const { page, isSaving } = person;
      if (isSaving) return;
      person.isSaving = true;
      // While this is pending, `isSaving` blocks further changes and saves by this person. After
      // an error the page and its words stay, so a later save tries them again.
      const outcome = await page.save(page.rows);
      person.isSaving = false;
      if (outcome === 'error') return;
      const isSaved = outcome === 'saved';
      const { written, crossedOut } = person;
      const isOffered = (word: string) => page.refused().join(' ').split(/\s+/).includes(word);
      // Deletions count as saved only if nothing was refused, because a refused deletion leaves
      // the other person's line in place.
      if (!isSaved || page.refused().length > 0) words.noteAtOdds(person);
      else words.noteSaved({ written: [], crossedOut });
      if (isSaved)
        words.noteSaved({ written: written.filter((word) => !isOffered(word)), crossedOut: [] });
      // Changes the object in place, because `people` holds it. After a save the person continues
      // from the answer to it, otherwise from the service's current version.
      Object.assign(person, begin(isSaved ? open(service, page.answer()) : undefined));
    }

    await playAtRandom(people, service, chance, (person) =>
      chance(3) > 0 ? change(person) : save(person),
    );
    // Changes since a person's last save exist only on their page, so everyone saves once more, in
    // turn, before the words are compared.
    for (const person of people) await save(person);
    words.expectKept(service.version.value.map(({ text }) => text).join(' '));
  },
);

test('a lost response to a save causes no conflict, even if other people edit the lines nearby', async () => {
  // Only draws below 6 use up this list, and other draws are 0.
  const fates = [1, 9, 9];
  const service = createService((below) => (below === 6 ? fates.shift()! : 0));
  const [ann, bea] = [open(service), open(service)];
  const added = { key: 'row', text: 'Added' };
  const rows = [added, ...ann.rows.with(0, { key: 'a', text: 'Ann' })];
  expect(await ann.save(rows)).toBe('error');
  const theirs = open(service);
  // Index 2 is line b, because Ann's added line is stored at the top although her save returned an
  // error.
  expect(await theirs.save(theirs.rows.with(2, { key: 'b', text: 'Theirs' }))).toBe('saved');
  service.isSteady = true;
  expect(await ann.save([{ ...added, text: 'Added, and changed' }, ...rows.slice(1)])).toBe(
    'saved',
  );
  // Bea's rows still date from the first version. Her b collides with "Theirs" and is refused, her
  // d is new to the others and is kept, and her untouched a doesn't overwrite "Ann".
  const [a, , c, d] = bea.rows;
  const both = [a!, { key: 'b', text: 'Bea' }, c!, { ...d!, text: 'Also Bea' }];
  expect(await bea.save(both)).toBe('saved');
  expect(bea.refused()).toEqual(['Bea']);
  expect(service.version.value.map(({ text }) => text)).toEqual([
    'Added, and changed',
    'Ann',
    'Theirs',
    'c',
    'Also Bea',
  ]);
});
