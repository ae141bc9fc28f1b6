import { expect, test } from 'vitest';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { createTemplateSaver } from './templateSaver.ts';

test('a save that was answered late, with the words of somebody else in it, undoes none of them', async () => {
  const notes = (fullContent: string) => ({ fullContentTemplate: { fullContent } });
  const sectionWith = (template: object) =>
    ({ id: 'notes', template_json: template }) as unknown as SummarySection;
  const document = { document_id: 'document', revision: 1 } as SummaryDocument;
  let section = sectionWith(notes('first\n\nsecond'));
  Object.assign(summaryDocumentsApi, {
    getSummaryDocument: async () => ({ ...document, sections: [section] }),
  });
  const change = (template: object) => {
    section = sectionWith(template);
    document.revision += 1;
  };
  const save = createTemplateSaver({
    document: { ...document },
    section,
    async save({ template, expected_document_revision: expected }) {
      if (expected !== document.revision) throw new Error('Changed meanwhile');
      change(template!);
      if (document.revision === 2) change(notes('first, mine\n\nsecond, theirs'));
      return { template: section };
    },
  });
  await save('first, mine\n\nsecond');
  expect(await save('first, all mine\n\nsecond')).toBe('saved');
  expect(section).toMatchObject({ template_json: notes('first, all mine\n\nsecond, theirs') });
});
