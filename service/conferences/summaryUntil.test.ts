/*
 * Checks which parts of a summary are left when it is cut at 5000 ms. Templates are written as
 * JSON, turned into a document, cut and turned back, so the results can be compared as plain
 * objects.
 */
import { expect, test } from 'vitest';
import { SummarizeDocumentSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';
import { summaryUntil } from './summaryUntil.ts';

const said = (startMs: number, durationMs = 1000) => ({
  sources: [{ transcriptRange: { startMs: String(startMs), durationMs: String(durationMs) } }],
});
const until = (templates: object[]) => {
  const document = fromJson(SummarizeDocumentSchema, { title: 'Tides', templates });
  const kept = summaryUntil(document, 5000);
  return kept && toJson(SummarizeDocumentSchema, kept);
};

test('keeps statements that rest on words before the given time, with their headings', () => {
  const early = { text: 'Beans', ...said(4000) };
  // The first ends at 4000 + 1000 = 5000, just within the limit, and the second at 5001. The third
  // has no source, so nothing shows that it was said in time.
  const items = [early, { text: 'Cut off', ...said(4001) }, { text: 'From nowhere' }];
  const rows = [
    { cells: { a: 'Peas' }, ...said(1000) },
    { cells: { a: 'Later' }, ...said(9000) },
  ];
  const columns = [{ columnId: 'a', title: 'What' }];
  const kept = until([
    {
      title: 'Notes',
      fullContentTemplate: {
        fullContent: 'Beans, and all that came later',
        sections: [
          { title: 'Garden', items },
          { title: 'Private', items: items.slice(1) },
        ],
      },
    },
    { title: 'Later', todoTemplate: { tasks: [{ title: 'Call Bo', ...said(6000) }] } },
    { title: 'Table', tableTemplate: { columns, rows } },
  ]);
  // The full text is gone because it has no source, and headings with no statement left below them
  // go, too.
  expect(kept).toEqual({
    title: 'Tides',
    templates: [
      {
        title: 'Notes',
        fullContentTemplate: { sections: [{ title: 'Garden', items: [early] }] },
      },
      { title: 'Table', tableTemplate: { columns, rows: rows.slice(0, 1) } },
    ],
  });
  // With no statement left there is no summary, rather than an empty one.
  expect(until([{ fullContentTemplate: { sections: [{ items: items.slice(1) }] } }])).toBe(
    undefined,
  );
});
