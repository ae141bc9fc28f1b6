import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { equals, fromJson } from '#schema/runtime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { holdDocument } from '#ui/saving/documentTurns.ts';
import { outcomeOf, type SaveOutcome } from '#ui/saving/autosave.ts';
import { unsavedReasons } from '#ui/saving/unsavedReasons.ts';
import { createTemplateSaver, summaryPlace, type WrittenSection } from '../templateSaver.ts';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { saysAnything } from './removeEmptied.ts';
import { speakerNamesIn } from './speakerNamesIn.ts';
import { setTemplateFieldValue } from './setTemplateFieldValue.ts';
import { type TemplateFormField, templateFormFields, textsIn } from './templateFields.ts';
import { templateToJson } from './templateToJson.ts';

/** What was written into a form, for a reader. */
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
  fromJson(SummarizeTemplateSchema, template, lenientReadOptions);

export interface TemplateFormOptions extends WrittenSection {
  onClose: (saved: boolean) => Promise<void>;
}

/** What the form of a section holds, and how it is saved and closed. */
export function useTemplateForm({ onClose, ...written }: TemplateFormOptions) {
  const { document, section } = written;
  const { t } = useTranslation();
  const showToast = useToast();
  const [opened] = useState(() => {
    const template = readTemplate(section.template_json);
    const saidAnything = saysAnything(template);
    const isEmptied = (edited: SummarizeTemplate) => saidAnything && !saysAnything(edited);
    const isNamedAnew = ({ title }: SummarizeTemplate) =>
      title.trim() !== '' && title !== template.title;
    return {
      /** Whoever empties a section may be about to write it anew. It goes only when they say that they are done. */
      withoutAsking(edited: SummarizeTemplate): SummarizeTemplate {
        if (!isEmptied(edited)) return edited;
        const { title, annotatedTitle } = edited;
        return isNamedAnew(edited) ? { ...template, title, annotatedTitle } : template;
      },
      template,
      names: new Map(speakerNamesIn(section)),
      save: createTemplateSaver({
        ...written,
        project: (_, value) => JSON.parse(value) as Record<string, unknown>,
        isEmptied(sent) {
          const edited = readTemplate(sent);
          return isEmptied(edited) && !isNamedAnew(edited);
        },
      }),
      once: singleFlight((work: () => Promise<boolean>) => work()),
    };
  });
  const [{ template, fields }, setEdited] = useState(() => ({
    template: opened.template,
    fields: templateFormFields(opened.template, opened.names),
  }));
  const [state, setState] = useState<'open' | 'saving' | 'conflict'>('open');
  const unasked = opened.withoutAsking(template);

  const change = useCallback(
    (field: TemplateFormField, value: string) =>
      setEdited((current) => {
        const changed = setTemplateFieldValue(current.template, field, value);
        const changedFields = templateFormFields(changed, opened.names);
        const fields = withStructuralSharing(current.fields, changedFields);
        return { template: changed, fields };
      }),
    [opened],
  );

  const valueOf = (edited: SummarizeTemplate) =>
    JSON.stringify(templateToJson(edited, opened.template));
  const readValue = () => valueOf(unasked);
  const readWords = () => changedTexts(templateFormFields(opened.template, opened.names), fields);
  const { settle, onDevice, follow, giveUp } = useUnsubmitted({
    place: summaryPlace(written),
    isChanged: unasked !== opened.template,
    save: opened.save,
    readValue,
    readWords,
  });

  /** Tells whether the page has closed the form. */
  async function close(saved: boolean): Promise<boolean> {
    settle(true);
    try {
      await onClose(saved);
      return true;
    } catch {
      settle(false);
      showToast(t('common.saveFailed'), 'error');
      return false;
    }
  }

  async function leave(reload: boolean): Promise<void> {
    if (await close(reload)) giveUp();
  }

  async function send(edited: SummarizeTemplate): Promise<SaveOutcome> {
    try {
      return await opened.save(valueOf(edited));
    } catch (failure) {
      return outcomeOf(failure);
    }
  }

  async function save(edited: SummarizeTemplate): Promise<boolean> {
    if (equals(SummarizeTemplateSchema, edited, opened.template)) {
      await leave(false);
      return true;
    }
    setState('saving');
    const outcome = await send(edited);
    const isConflict = outcome === 'conflict';
    setState(isConflict ? 'conflict' : 'open');
    if (outcome !== 'saved') {
      const reason = unsavedReasons[outcome] ?? 'common.saveFailed';
      showToast(t(isConflict ? 'ui2.summaryEdit.conflict' : reason), 'error');
      return false;
    }
    onDevice.remove();
    if (await close(true)) showToast(t('common.saved'), 'success');
    return true;
  }
  const finish = async (edited: SummarizeTemplate) =>
    state !== 'conflict' && opened.once(() => save(edited));

  const finishNow = useEffectEvent(() => follow(finish(unasked)));
  useEffect(() => holdDocument(document.document_id, () => finishNow()), [document.document_id]);

  return {
    fields,
    change,
    state,
    /** Whoever is done has looked at all of it, too. */
    finish: () => follow(finish({ ...template, needsReview: false })),
    cancel: () => void leave(false),
    /** Shows what others have written. */
    loadLatest: () => void leave(true),
  };
}
