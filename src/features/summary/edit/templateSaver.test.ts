import { expect, test, vi } from 'vitest';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { createTemplateSaver } from './templateSaver.ts';
import type { SaveTemplate } from './writtenSection.ts';

const topic = (title: string, summary = 'old') => ({
  topicsTemplate: { topics: [{ title, summary }] },
});
const sectionOf = (template_json: object) =>
  ({ id: 'topics', template_json }) as unknown as SummarySection;

test('a text can be saved again and again, although the service adds a full stop and another person edits the section', async () => {
  const section = sectionOf(topic('Tides'));
  const document = { revision: 1, sections: [section] } as unknown as SummaryDocument;
  let shown = document;
  // Returns the title with a full stop added, so the stored text differs from the sent one, and
  // raises the revision by one, as `addSaved` requires.
  const send = vi.fn<SaveTemplate>(async ({ template, expected_document_revision: revision }) => ({
    template: sectionOf(JSON.parse(JSON.stringify(template).replace('","summary', '.","summary'))),
    document_revision: revision + 1,
  }));
  const { save } = createTemplateSaver({
    document,
    section,
    save: send,
    onNewer: (newer) => (shown = newer),
    shownDocument: () => shown,
  });
  expect(await save(topic('Tide'))).toBe('saved');
  expect(await save(topic('Tides at sea'))).toBe('saved');
  // The page is now at revision 4, after two saves from 1. The last save must keep this summary
  // although the user's section still says "old".
  shown = {
    ...shown,
    revision: shown.revision + 1,
    sections: [sectionOf(topic('Tides at sea.', 'theirs'))],
  };
  expect(await save(topic('Tides'))).toBe('saved');
  expect(send.mock.calls.map(([{ template }]) => template)).toEqual([
    topic('Tide'),
    topic('Tides at sea'),
    topic('Tides', 'theirs'),
  ]);
});
