import type { SummarizeTemplate } from '#schema/agent/summary/v1/document_pb.ts';
import type { SpeakerNameMap } from '#models/speakers/speakerNames.ts';
import type { SectionContents, AnnotatedTexts, SummarySectionKind } from './records.ts';
import { textReader } from './spokenTexts.ts';

/** What the readers of all kinds of section need to know of the section that they read. */
export const sectionReader = (
  { templateId, needsReview }: SummarizeTemplate,
  place: number,
  names: SpeakerNameMap,
) => ({
  ...textReader(names),
  names,
  needsReview,
  /** The id of an item, or one made from its place. */
  idOf: (id: string, word: string, index: number): string =>
    id || `${templateId || `tpl-${place}`}-${word}-${index}`,
});

export type SectionReader = ReturnType<typeof sectionReader>;

type Template = Exclude<SummarizeTemplate['template'], { case: undefined }>;

/** Readers of some kinds of section, by the name that each has on the wire. */
export type SectionReaders<Case extends Template['case'] = Template['case']> = {
  [Each in Case]: (
    template: Extract<Template, { case: Each }>['value'],
    reader: SectionReader,
  ) => {
    [Kind in SummarySectionKind]: { kind: Kind } & SectionContents[Kind] & AnnotatedTexts;
  }[SummarySectionKind];
};
