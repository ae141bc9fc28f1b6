import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { equals, fromJson, toJson } from '#schema/runtime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { holdDocument } from '#ui/saving/documentTurns.ts';
import { outcomeOf, type SaveOutcome } from '#ui/saving/autosave.ts';
import { unsavedReasons } from '#ui/saving/unsavedReasons.ts';
import { createTemplateSaver, summaryPlace, type WrittenSection } from '../templateSaver.ts';
import { withoutRepeatedTitles } from '../withoutRepeatedTitles.ts';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { editsWithWords, withoutEmptied } from './emptied.ts';
import { speakerNamesIn } from './speakerNamesIn.ts';
import { type FieldEdit, setTemplateFieldValue } from './setTemplateFieldValue.ts';
import { type TemplateFormField, templateFormFields, textsIn } from './templateFields.ts';

/** Returns all texts that the user has changed, so that the user can copy these texts if saving fails. */
function changedTexts(
  before: readonly TemplateFormField[],
  after: readonly TemplateFormField[],
): string {
  const known = new Map(textsIn(before));
  return textsIn(after)
    .filter(([key, text]) => text && known.get(key) !== text)
    .map(([, text]) => text)
    .join('\n\n');
}

const readTemplate = (template: SummarySection['template_json']): SummarizeTemplate =>
  fromJson(SummarizeTemplateSchema, withoutRepeatedTitles(template), lenientReadOptions);

const valueOf = (template: SummarizeTemplate): string =>
  JSON.stringify(toJson(SummarizeTemplateSchema, template));

export interface TemplateFormOptions extends WrittenSection {
  onClose: (saved: boolean) => Promise<void>;
}

/** Provides the fields of a section's form, and saves and closes the form. */
export function useTemplateForm({ onClose, ...written }: TemplateFormOptions) {
  const { document, section } = written;
  const { t } = useTranslation();
  const showToast = useToast();
  const [opened] = useState(() => {
    const template = readTemplate(section.template_json);
    const names = new Map(speakerNamesIn(section));
    return {
      template,
      names,
      fields: templateFormFields(template, names),
      save: createTemplateSaver(written),
      once: singleFlight((work: () => Promise<boolean>) => work()),
    };
  });
  const [{ template, fields, edits }, setEdited] = useState({
    template: opened.template,
    fields: opened.fields,
    edits: [] as readonly FieldEdit[],
  });
  const [state, setState] = useState<'open' | 'saving' | 'conflict'>('open');

  const change = useCallback(
    (field: TemplateFormField, value: string) =>
      setEdited((current) => {
        const edit = { field, value };
        const changed = setTemplateFieldValue(current.template, edit);
        const changedFields = templateFormFields(changed, opened.names);
        return {
          template: changed,
          fields: withStructuralSharing(current.fields, changedFields),
          edits: [...current.edits.filter((other) => other.field.key !== field.key), edit],
        };
      }),
    [opened],
  );

  // Only the "Done" button deletes emptied entries, because the user may be about to enter a new text.
  const kept = editsWithWords(edits, fields, opened.fields);
  const withoutDeletions =
    kept.length === edits.length ? template : kept.reduce(setTemplateFieldValue, opened.template);

  const readValue = () => valueOf(withoutDeletions);
  const readWords = () => changedTexts(opened.fields, fields);
  const { follow, forget, keep, giveUp } = useUnsubmitted({
    place: summaryPlace(written),
    isChanged: withoutDeletions !== opened.template,
    save: (value) => opened.save(JSON.parse(value)),
    readValue,
    readWords,
  });

  /** Closes the form. Returns false if the page couldn't close it. */
  async function close(saved: boolean): Promise<boolean> {
    forget();
    try {
      await onClose(saved);
      return true;
    } catch {
      keep();
      showToast(t('common.saveFailed'), 'error');
      return false;
    }
  }

  async function closeUnsaved(reload: boolean): Promise<void> {
    if (await close(reload)) giveUp();
  }

  async function send(edited: SummarizeTemplate): Promise<SaveOutcome> {
    try {
      return await opened.save(toJson(SummarizeTemplateSchema, edited));
    } catch (failure) {
      return outcomeOf(failure);
    }
  }

  /** Saves the section and closes the form. Returns whether the section was saved. */
  async function save(edited: SummarizeTemplate): Promise<boolean> {
    if (equals(SummarizeTemplateSchema, edited, opened.template)) {
      await closeUnsaved(false);
      return true;
    }
    setState('saving');
    const outcome = await send(edited);
    if (outcome !== 'saved') {
      const isConflict = outcome === 'conflict';
      setState(isConflict ? 'conflict' : 'open');
      const reason = unsavedReasons[outcome] ?? 'common.saveFailed';
      showToast(t(isConflict ? 'ui2.summaryEdit.conflict' : reason), 'error');
      return false;
    }
    // The form stays locked until it has closed, because text that is typed now would be lost.
    if (await close(true)) showToast(t('common.saved'), 'success');
    else setState('open');
    return true;
  }
  const finish = async (edited: SummarizeTemplate) =>
    state !== 'conflict' && opened.once(() => save(edited));

  const finishNow = useEffectEvent(() => follow(finish(withoutDeletions)));
  useEffect(() => holdDocument(document.document_id, () => finishNow()), [document.document_id]);

  return {
    fields,
    change,
    state,
    /**
     * Saves and closes the form, and marks the section as reviewed. `isDone` is set if the user has pressed the "Done"
     * button.
     */
    finish(isDone: boolean) {
      const edited = isDone ? withoutEmptied(template, fields, opened.fields) : withoutDeletions;
      return follow(finish({ ...edited, needsReview: false }));
    },
    cancel: () => void closeUnsaved(false),
    /** Closes the form without saving, and loads the changes of others. */
    loadLatest: () => void closeUnsaved(true),
  };
}
