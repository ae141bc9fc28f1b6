/*
 * Checks what a live summary becomes after a series of updates, including gaps in the revisions,
 * translations and interrupted connections. The helpers build updates, and `after` applies them
 * one by one to the empty summary. Most cases use toMatchObject, so fields that a case doesn't
 * list are not compared.
 */
import { expect, test } from 'vitest';
import { applyLiveSummaryUpdate, type LiveSummaryUpdate } from './applyUpdate.ts';
import { emptyLiveSummary, type LiveSummaryBlock, type LiveSummaryModel } from './model.ts';
import { interruptLiveSummary } from './transports.ts';

type Place = { revision: number; final?: boolean };

/**
 * `text` is the untranslated version. Passing `markdown` as well marks the summary as translated.
 */
const full = ({ revision, final = false }: Place, text: string, markdown?: string) =>
  ({ kind: 'full_markdown', revision, final, fallback_markdown: text, markdown }) as const;
const append = (revision: number, fallback_text: string, text?: string) =>
  ({ kind: 'append_text', revision, final: false, fallback_text, text }) as const;
/**
 * Both versions of the text are equal unless `more` overrides one, as `translated` does below.
 */
const block = (block_id: string, markdown: string, more?: Partial<LiveSummaryBlock>) => ({
  block_id,
  block_type: 'point' as const,
  markdown,
  fallback_markdown: markdown,
  segment_ids: [],
  ...more,
});
/**
 * Incremental by default, so such an update needs the revision directly before it.
 */
const blocks = (
  revision: number,
  upserts: LiveSummaryBlock[],
  { deletes = [] as string[], full: isFull = false } = {},
): LiveSummaryUpdate => ({
  kind: 'blocks',
  revision,
  final: false,
  full: isFull,
  deletes,
  upserts,
});

/**
 * The word 'interruption' stands for a lost connection between two updates.
 */
const after = (...updates: (LiveSummaryUpdate | 'interruption')[]): LiveSummaryModel =>
  updates.reduce(
    (model, update) =>
      update === 'interruption'
        ? interruptLiveSummary(model)
        : applyLiveSummaryUpdate(model, update),
    emptyLiveSummary,
  );

/**
 * Being full, it can come first. Incremental blocks at revision 1 would only mark the empty
 * summary as desynced.
 */
const three = blocks(1, [block('a', 'A'), block('b', 'B'), block('c', 'C')], { full: true });
const translated = block('a', 'Un', { fallback_markdown: 'A', translated: true });
const causal = (content: string, more?: Partial<LiveSummaryBlock>) =>
  block('a', 'A', { block_type: 'causal_analysis', fallback_content: content, ...more });

// With a gap, revision 5 after 3 sets `desynced` and leaves the revision at 3. Revision 4 is then
// ignored although it is the next number, and only a full text helps. In the translated case, 'B'
// has no translation and adds nothing, the full 'AB' keeps 'Un', and '!' makes it 'Un!'. Among the
// blocks, a is deleted before it is inserted again, so it moves from the front to behind c, which
// gives B2, C, A2, D.
test.each<[string, (LiveSummaryUpdate | 'interruption')[], Partial<LiveSummaryModel>]>([
  ['appended text', [full({ revision: 3 }, 'A'), append(4, 'B')], { markdown: 'AB', revision: 4 }],
  [
    'appended text without a beginning',
    [append(1, 'A')],
    { markdown: '', revision: 0, desynced: true },
  ],
  [
    'a missing update, after which only a full text counts',
    [full({ revision: 3 }, 'A'), append(5, 'B'), append(4, 'C')],
    { markdown: 'A', revision: 3, desynced: true },
  ],
  [
    'a full text after a missing update',
    [full({ revision: 3 }, 'A'), append(5, 'B'), full({ revision: 9 }, 'ABC')],
    { markdown: 'ABC', revision: 9, desynced: false },
  ],
  [
    'text after the final update',
    [full({ revision: 1, final: true }, 'A'), append(2, 'B')],
    { markdown: 'AB', final: false },
  ],
  [
    'a text that stays translated',
    [
      full({ revision: 1 }, 'A', 'Un'),
      append(2, 'B'),
      full({ revision: 3 }, 'AB'),
      append(4, 'C', '!'),
    ],
    { markdown: 'Un!', revision: 4, translated: true },
  ],
  [
    'changed, deleted and added blocks',
    [three, blocks(2, [block('b', 'B2'), block('a', 'A2'), block('d', 'D')], { deletes: ['a'] })],
    { markdown: 'B2\n\nC\n\nA2\n\nD' },
  ],
  [
    'a block that keeps its translation',
    [blocks(1, [translated], { full: true }), blocks(2, [block('a', 'A2')])],
    { markdown: 'Un', translated: false },
  ],
  [
    'an analysis that loses its translation, because its content has changed',
    [
      blocks(1, [causal('1', { content: 'uno', content_translated: true })], { full: true }),
      blocks(2, [causal('2')]),
    ],
    { blocks: [expect.objectContaining({ content: '2', content_translated: false })] },
  ],
  [
    'an interruption',
    [full({ revision: 7 }, 'A'), 'interruption'],
    { markdown: 'A', revision: 0, interrupted: true },
  ],
  [
    'a new connection without the beginning of the text',
    [full({ revision: 7 }, 'A'), 'interruption', append(1, 'B')],
    { markdown: 'A', desynced: true, interrupted: false },
  ],
  [
    'two connections, and another interruption',
    [full({ revision: 7 }, 'A'), 'interruption', full({ revision: 1 }, 'B'), 'interruption', three],
    { markdown: 'A\n\nB\n\nA\n\nB\n\nC', revision: 1, interrupted: false },
  ],
  [
    'a connection that sends blocks, and a later connection that sends text',
    [three, 'interruption', full({ revision: 1 }, '- D'), append(2, '\n- E')],
    { blocks: ['A', 'B', 'C', 'D', 'E'].map((markdown) => expect.objectContaining({ markdown })) },
  ],
])('handles %s', (_, updates, expected) => {
  // An interruption sets the revision back to 0 but keeps the text. A full text at revision 1 is
  // therefore accepted after revision 7 and joined to the earlier text, while appended text at
  // revision 1 has nothing to build on and sets `desynced`.
  expect(after(...updates)).toMatchObject(expected);
});

// Identity matters because withSummary compares summaries by reference to tell whether the live
// content has changed.
test('returns the same summary if nothing changes', () => {
  // The jump from 3 to 5 leaves this model desynced at revision 3.
  const model = after(full({ revision: 3 }, 'A'), append(5, 'gap'));
  const interrupted = interruptLiveSummary(model);
  // Revision 3 is not newer than the current one, so even a full text is ignored.
  expect(applyLiveSummaryUpdate(model, full({ revision: 3 }, 'B'))).toBe(model);
  expect(applyLiveSummaryUpdate(model, append(4, 'B'))).toBe(model);
  // After the interruption the revision is 0, so an update with revision 0 is not newer either.
  expect(applyLiveSummaryUpdate(interrupted, full({ revision: 0 }, 'B'))).toBe(interrupted);
});

// A full text and full blocks take separate branches, and each has to clear the flag.
test.each([full({ revision: 1 }, 'A'), three])(
  'ends an interruption when a complete summary arrives',
  (update) => {
    const interrupted = { ...emptyLiveSummary, interrupted: true };
    expect(applyLiveSummaryUpdate(interrupted, update).interrupted).toBe(false);
  },
);

// Blocks that stay the same object let a consumer see by reference that they haven't changed.
test("keeps the objects of all blocks that an update doesn't contain", () => {
  const model = after(three);
  const next = applyLiveSummaryUpdate(model, blocks(2, [block('b', 'B2')]));
  expect(next.blocks[0]).toBe(model.blocks[0]);
});
