import type { SpeakerNameMap } from '#models/speakers/speakerNames.ts';
import type { SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import { textReader } from './annotatedTexts.ts';
import type { SectionContents, AnnotatedTexts, SummarySectionKind } from './records.ts';

/** Returns the data and functions that are needed to read a section of any kind. */
export const sectionReader = (
  { templateId, needsReview }: SummarizeTemplate,
  position: number,
  names: SpeakerNameMap,
) => ({
  ...textReader(names),
  names,
  needsReview,
  /** Returns the id of an item. If the service sent no id, creates one from the item's place. */
  idOf: (id: string, word: string, index: number): string =>
    id || `${templateId || `tpl-${position}`}-${word}-${index}`,
});

export type SectionReader = ReturnType<typeof sectionReader>;

type Template = Exclude<SummarizeTemplate['template'], { case: undefined }>;

/** Functions that read sections. The keys are the names that the service uses for the kinds of sections. */
export type SectionReaders<Case extends Template['case'] = Template['case']> = {
  [Each in Case]: (
    template: Extract<Template, { case: Each }>['value'],
    reader: SectionReader,
  ) => {
    [Kind in SummarySectionKind]: { kind: Kind } & SectionContents[Kind] & AnnotatedTexts;
  }[SummarySectionKind];
};
