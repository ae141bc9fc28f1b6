import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { SummarizeDocument, SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import { momentIdOf, runIdOf } from '../collections.ts';
import { withBeginning } from '../moments/beginning.ts';
import { changeMoment } from '../moments/changeMoment.ts';
import type { Store } from '../store.ts';
import { documentKeys } from './results.ts';
import { sectionTexts } from './sectionTexts.ts';
import { firstLine } from './summarize.ts';

/**
 * Stores the next revision of a summary in all its languages. `change` receives the current sections in each language,
 * and returns the new ones.
 */
export function saveRevision(
  store: Store,
  uid: number,
  { documentId, revision: revisionBefore, templates: sectionsBefore }: SummarizeDocument,
  change: (sections: SummarizeTemplate[], language: string) => SummarizeTemplate[],
) {
  const { state, collections } = store;
  const { documents, moments, runs } = collections;
  const revision = revisionBefore + 1n;
  const momentId = momentIdOf(documentId);
  const run = runs.get(uid, runIdOf(momentId));
  const moment = moments.find(uid, momentId)?.moment;
  state.transact(() => {
    for (const key of documentKeys(run)) {
      const stored = documents.find(uid, key);
      if (!stored) continue;
      const templates = change(stored.templates, stored.language);
      documents.put(uid, key, { ...stored, templates, revision, updatedAt: timestampNow() });
    }
    runs.put(uid, run.runId, { ...run, documentRevision: revision });
    if (!moment) return;
    const { templates: sections } = documents.get(uid, documentId);
    const introduction = introductionAfter(moment.summary, sectionsBefore, sections);
    // Change the moment even if its texts stay the same, so that the search reads the summary again.
    changeMoment(collections, uid, moment.id, withBeginning(moment, introduction || moment.title));
  });
}

/**
 * Returns the introduction of a moment after its summary was changed. If the introduction is a line of the summary, it
 * changes with that line.
 */
function introductionAfter(
  introduction: string,
  sectionsBefore: SummarizeTemplate[],
  sections: SummarizeTemplate[],
): string {
  const linesBefore = linesOf(sectionsBefore);
  const lines = linesOf(sections);
  const index = linesBefore.indexOf(introduction);
  if (index < 0 || lines.includes(introduction)) return introduction;
  // If lines were added or deleted, the changed line can't be found, so the first one introduces the moment.
  return lines[linesBefore.length === lines.length ? index : 0] ?? '';
}

const linesOf = (sections: SummarizeTemplate[]) => sections.flatMap(sectionTexts).map(firstLine);
