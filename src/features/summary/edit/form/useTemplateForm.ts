import { useCallback, useState } from 'react';
import { flushSync } from 'react-dom';
import { singleFlight } from '#base/singleFlight.ts';
import { useTranslation } from '#i18n/texts.ts';
import { mapSummaryTemplate } from '#models/summary/document.ts';
import type { SummarySection } from '#models/summary/records.ts';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { equals, toJson } from '#schema/runtime.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { scrollerAround } from '#ui/markdownEditor/keepLine.ts';
import { outcomeOf, type SaveOutcome, unsavedReasons } from '#ui/saving/saveOutcome.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { createTemplateSaver } from '../templateSaver.ts';
import { summaryPlace, type WrittenSection } from '../writtenSection.ts';
import type { TemplateFormField } from './formField.ts';
import {
  changedTexts,
  changedValues,
  openDraft,
  sectionWhenDone,
  sectionWhenLeft,
  withEdit,
} from './sectionDraft.ts';

/**
 * Renders a change of the page, and then scrolls until the text in which the user is writing is where it was on the
 * screen. Browsers don't do this at the top of a page, and Safari never does.
 */
function keepTextInPlace(change: () => void): void {
  const field = document.activeElement;
  if (!isTextInput(field)) return change();
  const { top } = field.getBoundingClientRect();
  flushSync(change);
  const moved = field.getBoundingClientRect().top - top;
  scrollerAround(field)?.scrollBy({ top: moved, behavior: 'instant' });
}

export interface TemplateFormOptions extends WrittenSection {
  /**
   * Called with the entered section when saving begins, and without a section if saving has failed. The form is hidden in
   * between.
   */
  onSaving?: (entered?: SummarySection) => void;
  onClose: (saved: boolean) => void;
}

/** Provides the fields of a section's form, and saves and closes the form. */
export function useTemplateForm({ onSaving, onClose, ...written }: TemplateFormOptions) {
  const { t } = useTranslation();
  const showToast = useToast();
  const [saver] = useState(() => createTemplateSaver(written));
  const [once] = useState(() => singleFlight((work: () => Promise<boolean>) => work()));
  const [draft, setDraft] = useState(() => openDraft(written.document, written.section));
  const [state, setState] = useState<'open' | 'saving' | 'conflict'>('open');
  /** The section as it was last sent. Undefined after a further change. */
  const [sentSection, setSentSection] = useState<SummarizeTemplate>();
  const change = useCallback((field: TemplateFormField, value: string) => {
    setDraft((current) => withEdit(current, { field, value }));
    setSentSection(undefined);
  }, []);

  const opened = draft.opened.template;
  // If "Done" couldn't be saved, the entries that it removes must not come back when the user leaves.
  const leftSection = sentSection ?? sectionWhenLeft(draft);
  const send = async (section: SummarizeTemplate) =>
    saver.save(toJson(SummarizeTemplateSchema, section));
  const unsavedText = useUnsavedText(() => changedValues(draft, t), {
    place: summaryPlace(written),
    isChanged: draft.template !== opened,
    textOnDevice: () => changedTexts(draft),
    saveAfterLeaving: async () => (leftSection === opened ? 'saved' : send(leftSection)),
  });

  /** Closes the form without saving. If an earlier save has failed, the user can copy what they have entered. */
  function closeUnsaved(reload: boolean): void {
    unsavedText.cancel();
    onClose(reload);
  }

  function showFailure(outcome: SaveOutcome): void {
    const isConflict = outcome === 'conflict';
    // The form appears again, possibly above the text in which the user is now writing.
    keepTextInPlace(() => {
      setState(isConflict ? 'conflict' : 'open');
      onSaving?.();
    });
    const reason = unsavedReasons[outcome] ?? 'common.saveFailed';
    showToast(t(isConflict ? 'ui2.summaryEdit.conflict' : reason), 'error');
  }

  /** Saves the section and closes the form. Returns whether the section was saved. */
  async function save(section: SummarizeTemplate): Promise<boolean> {
    if (equals(SummarizeTemplateSchema, section, opened)) {
      closeUnsaved(false);
      return true;
    }
    setState('saving');
    setSentSection(section);
    onSaving?.({ ...mapSummaryTemplate(section, 0, draft.names)!, id: written.section.id });
    const outcome = await send(section).catch(outcomeOf);
    if (outcome !== 'saved') {
      showFailure(outcome);
      return false;
    }
    onClose(true);
    showToast(t('common.saved'), 'success');
    return true;
  }

  /** Saves the section and closes the form. After a conflict, resolves to false without saving. */
  const submit = (section: SummarizeTemplate) =>
    unsavedText.submit(async () => state !== 'conflict' && once(() => save(section)));

  return {
    fields: draft.fields,
    change,
    state,
    /**
     * Saves and closes the form. `isDone` is set if the user has pressed the "Done" button. This marks the section as
     * reviewed, even if it is unchanged.
     */
    finish: (isDone: boolean) =>
      submit(isDone ? { ...sectionWhenDone(draft), needsReview: false } : leftSection),
    cancel: () => closeUnsaved(false),
    /** Closes the form without saving, and loads the changes of others. */
    loadLatest: () => closeUnsaved(true),
  };
}
