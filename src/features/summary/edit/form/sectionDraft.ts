import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import type { Translate } from '#i18n/texts.ts';
import type { SpeakerNameMap } from '#models/speakers/speakerNames.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { withoutRepeatedTitles } from '../withoutRepeatedTitles.ts';
import { editsWithWords, withoutEmptied } from './emptied.ts';
import { fieldText } from './fieldTexts.ts';
import { type TemplateFormField, textsIn, valuesIn } from './formField.ts';
import { type FieldEdit, setTemplateFieldValue } from './setTemplateFieldValue.ts';
import { templateFormFields } from './templateFields.ts';

interface SectionInForm {
  template: SummarizeTemplate;
  fields: readonly TemplateFormField[];
}

/** A section with everything that the user has entered into its form. */
export interface SectionDraft extends SectionInForm {
  /** The section as it was when the form was opened. */
  opened: SectionInForm;
  /** The last edit of each field. */
  edits: readonly FieldEdit[];
  names: SpeakerNameMap;
}

export function openDraft(
  { speaker_names = {} }: SummaryDocument,
  section: SummarySection,
): SectionDraft {
  const json = withoutRepeatedTitles(section.template_json);
  const template = fromJson(SummarizeTemplateSchema, json, lenientReadOptions);
  const names = new Map(Object.entries(speaker_names));
  const opened = { template, fields: templateFormFields(template, names) };
  return { ...opened, opened, edits: [], names };
}

export function withEdit(draft: SectionDraft, edit: FieldEdit): SectionDraft {
  const template = setTemplateFieldValue(draft.template, edit);
  return {
    ...draft,
    template,
    fields: withStructuralSharing(draft.fields, templateFormFields(template, draft.names)),
    edits: [...draft.edits.filter(({ field }) => field.key !== edit.field.key), edit],
  };
}

/** Returns the section to save after "Done". Entries that the user has cleared are removed. */
export const sectionWhenDone = ({ template, fields, opened }: SectionDraft): SummarizeTemplate =>
  withoutEmptied(template, fields, opened.fields);

/**
 * Returns the section to save if the user leaves the form in any other way. Entries that the user has cleared keep their
 * old text, because the user may have been about to enter a new one.
 */
export function sectionWhenLeft({ template, fields, opened, edits }: SectionDraft) {
  const kept = editsWithWords(edits, fields, opened.fields);
  return kept.length === edits.length
    ? template
    : kept.reduce(setTemplateFieldValue, opened.template);
}

function changedFields({ fields, opened }: SectionDraft): TemplateFormField[] {
  const openedValues = new Map(valuesIn(opened.fields).map(({ key, value }) => [key, value]));
  return valuesIn(fields).filter(({ key, value }) => openedValues.get(key) !== value);
}

const joined = (texts: string[]): string => texts.filter(Boolean).join('\n\n');

export const changedTexts = (draft: SectionDraft): string =>
  joined(textsIn(changedFields(draft)).map(([, text]) => text));

/** Returns everything that the user has changed as text, so that the user can copy it if saving fails. */
export const changedValues = (draft: SectionDraft, t: Translate): string =>
  joined(changedFields(draft).map((field) => fieldText(field, t)));
