import { startTransition, useLayoutEffect, useState } from 'react';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import type { EditSelection } from './editingContext.ts';
import { SectionForm } from './form/SectionForm.tsx';
import type { WrittenSection } from './writtenSection.ts';

/** The form of a section. It exists until it is saved or cancelled. */
interface FormOfSection {
  sectionId: string;
  /**
   * Set when the user has finished the form, for example with "Done". The other sections can then be edited, even if
   * saving fails and the form appears again.
   */
  isFinished?: boolean;
  /** The section with everything that the user has entered. Shown in place of the form while it is being saved. */
  entered?: SummarySection;
}

interface OpenEditors {
  /** At most one text of each section. The user writes in the last one, and the others are being saved. */
  texts: readonly EditSelection[];
  /** At most one form of each section. The user writes in the last one, unless it is finished. */
  forms: readonly FormOfSection[];
}

interface EditedPage extends Pick<WrittenSection, 'onNewer'> {
  document?: SummaryDocument;
  /** Whether the page is in editing mode. */
  open: boolean;
  onOpen: () => void;
  onClose: (saved: boolean) => void;
}

const none: OpenEditors = { texts: [], forms: [] };

function createActions(page: { current: EditedPage }, render: (next: OpenEditors) => void) {
  /** The open editors, even if they aren't rendered yet. */
  let editors = none;
  let hasSaved = false;

  function show(next: OpenEditors): void {
    editors = next;
    render(next);
  }
  function open(next: OpenEditors): void {
    show(next);
    page.current.onOpen();
    // Load the code for saving now. While the browser closes a page, there is no time to load code.
    void preloadApi(summaryDocumentsApi);
  }
  const textsBeside = (sectionId: string) =>
    editors.texts.filter((text) => text.sectionId !== sectionId);
  const formsBeside = (sectionId: string) =>
    editors.forms.filter((form) => form.sectionId !== sectionId);
  const finishedForms = () => editors.forms.filter(({ isFinished }) => isFinished);
  const isOnPage = ({ sectionId }: { sectionId: string }) =>
    page.current.document?.sections.some(({ id }) => id === sectionId);

  /** Shows the remaining editors, or ends the editing mode if none is left. */
  function showRemaining(remaining: OpenEditors, saved: boolean): void {
    hasSaved ||= saved;
    show(remaining);
    if (remaining.texts.length > 0 || remaining.forms.length > 0) return;
    page.current.onClose(hasSaved);
    hasSaved = false;
  }

  return {
    select(selection: EditSelection): void {
      // An editor that is still loading makes way. Otherwise, it would take the focus from the next one later.
      const others = textsBeside(selection.sectionId).filter(({ isLoading }) => !isLoading?.());
      open({ texts: [...others, selection], forms: finishedForms() });
    },

    /** Opens the form of a section after all texts are saved. If a text can't be saved, it gets the focus instead. */
    async openForm(sectionId: string): Promise<void> {
      const loading = SectionForm.preload();
      const hasForm = () => editors.forms.some((form) => form.sectionId === sectionId);
      // If a form of this section is still being saved, the new form must begin with the saved values.
      if (editors.texts.length > 0 || hasForm())
        await finishDocumentEditing(page.current.document!.document_id).catch(() => {});
      await loading;
      // The user may have opened another text in the meantime, or the earlier form of this section can't be saved.
      if (editors.texts.length > 0 || hasForm()) return;
      // A transition keeps the page responsive while a form with hundreds of fields is rendered.
      startTransition(() => open({ texts: [], forms: [...finishedForms(), { sectionId }] }));
    },

    /**
     * Shows the entered section in place of its form while the form is being saved. Without `entered`, saving has failed,
     * and the form appears again.
     */
    finishForm(sectionId: string, entered?: SummarySection): void {
      const form = { sectionId, isFinished: true, entered };
      if (isOnPage(form)) show({ ...editors, forms: [...formsBeside(sectionId), form] });
    },

    /** Removes the form of a section. A text of the same section may stay open. */
    closeForm: (sectionId: string, saved: boolean) =>
      showRemaining({ ...editors, forms: formsBeside(sectionId) }, saved),

    /** Closes the text of a section. */
    close: (sectionId: string, saved: boolean) =>
      showRemaining({ ...editors, texts: textsBeside(sectionId) }, saved),

    /** Closes the editors of sections that are no longer on the page. These editors save or offer their text themselves. */
    closeMissing(): void {
      const texts = editors.texts.filter(isOnPage);
      const forms = editors.forms.filter(isOnPage);
      const isComplete =
        texts.length + forms.length === editors.texts.length + editors.forms.length;
      if (!isComplete) showRemaining({ texts, forms }, false);
    },

    /** Closes all editors. Called when the page has left the editing mode itself. */
    reset: () => show(none),

    shownDocument: () => page.current.document,

    /** Shows a newer version of the summary, unless it lacks a section that is being edited. */
    onNewer(newer: SummaryDocument): void {
      const edited = [...editors.texts, ...editors.forms];
      const ids = new Set(newer.sections.map(({ id }) => id));
      if (edited.every(({ sectionId }) => ids.has(sectionId))) page.current.onNewer?.(newer);
    },
  };
}

/** Returns which parts of a summary are being edited, and functions that open and close their editors. */
export function useOpenEditors(current: EditedPage) {
  const { open, document } = current;
  const [editors, render] = useState(none);
  const page = useLatest(current);
  const [actions] = useState(() => createActions(page, render));
  useLayoutEffect(() => {
    if (!open) actions.reset();
  }, [open, actions]);
  // Another person may have deleted a section or generated a new summary.
  useLayoutEffect(() => actions.closeMissing(), [document, actions]);
  return { ...(open ? editors : none), actions };
}
