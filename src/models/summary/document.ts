/*
 * Turns a summary message into the document that the page shows. mapSummaryDocument resolves the
 * speaker names once, drops emptied templates and passes the others to mapSummaryTemplate with
 * their original index. That function picks a reader by the template's case, lets it read the
 * contents, and adds what all sections share, such as id, title and origin.
 */
import type { SpeakerMap, SpeakerMapMessage } from '#models/speakers/map/speakerMap.ts';
import { type SpeakerNameMap, speakerNamesFromMap } from '#models/speakers/speakerNames.ts';
import {
  type SummarizeDocument,
  type SummarizeTemplate,
  SummarizeTemplateSchema,
  TemplateOrigin,
} from '#schema/agent/summary/v1/document_pb.ts';
import { toJson } from '#schema/runtime.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { annotatedRecord, textReader } from './annotatedTexts.ts';
import { diagramSections, graphSections } from './diagrams.ts';
import { isEmptied } from './isEmptied.ts';
import { learningSections } from './learning.ts';
import { meetingSections } from './meeting.ts';
import { noteSections } from './notes.ts';
import type { SummaryDocument, SummarySection } from './records.ts';
import { type SectionReader, type SectionReaders, sectionReader } from './sectionReader.ts';
import { taskSections } from './tasks.ts';

/**
 * The keys are the names of the template's cases. If two groups had the same key, the later one
 * would silently win.
 */
const sectionReaders: SectionReaders = {
  ...taskSections,
  ...noteSections,
  ...diagramSections,
  ...learningSections,
  ...meetingSections,
  ...graphSections,
};

/**
 * Covers up the link between a case and the type of its value, which TypeScript can't follow
 * through a lookup by a union of names. It holds only while the case and the value come from the
 * same message.
 */
type ReadSection = (
  value: unknown,
  reader: SectionReader,
) => ReturnType<SectionReaders['todoTemplate']>;

/** Returns undefined for an empty template. `index` is the index of the template in its document. */
export function mapSummaryTemplate(
  message: SummarizeTemplate,
  index: number,
  names: SpeakerNameMap,
): SummarySection | undefined {
  const { template } = message;
  if (!template.case) return undefined;
  // A case without a reader still gives a section, of the kind 'unknown' and with the name of its
  // case, instead of an error.
  const read = sectionReaders[template.case] as ReadSection | undefined;
  const reader = sectionReader(message, index, names);
  const contents = read
    ? read(template.value, reader)
    : { kind: 'unknown' as const, raw_case: template.case };
  const { title, speaker_text } = annotatedRecord({ title: reader.textOf(message, 'title') });
  // Some readers, such as the one for meeting overviews, return annotations of their own. They are
  // joined with those of the title here, because setting `speaker_text` after `contents` below
  // would otherwise lose them.
  const annotations = { ...speaker_text, ...contents.speaker_text };
  return {
    ...contents,
    speaker_text: Object.keys(annotations).length > 0 ? annotations : undefined,
    id: message.templateId || `${contents.kind}-${index}`,
    title,
    needs_review: message.needsReview,
    origin: message.origin === TemplateOrigin.USER_EDITED ? 'user_edited' : 'generated',
    last_edited_at: timestampToIso(message.lastEditedAt),
    template_json: toJson(SummarizeTemplateSchema, message),
  };
}

/** Returns a summary without the sections that somebody has emptied. */
export function mapSummaryDocument(
  document: SummarizeDocument,
  speakerMap?: SpeakerMap | SpeakerMapMessage,
): SummaryDocument {
  // Times in this ISO form sort as text in the order of time, which the comparison for `is_edited`
  // relies on.
  const generated_at = timestampToIso(document.generatedAt);
  const names = speakerNamesFromMap(speakerMap);
  return {
    ...annotatedRecord({ title: textReader(names).textOf(document, 'title') }),
    document_id: document.documentId,
    revision: toSafeInteger(document.revision, 'document revision'),
    language: document.language,
    // Compare the times as well, because an edited section may have been removed later.
    is_edited:
      document.templates.some(({ origin }) => origin === TemplateOrigin.USER_EDITED) ||
      (timestampToIso(document.updatedAt) ?? '') > (generated_at ?? ''),
    generated_at,
    speaker_names: Object.fromEntries(names),
    sections: document.templates.flatMap((template, index) =>
      isEmptied(template) ? [] : (mapSummaryTemplate(template, index, names) ?? []),
    ),
  };
}
