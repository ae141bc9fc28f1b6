import { startTransition, useLayoutEffect, useState } from 'react';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import type { EditSelection } from './editingContext.ts';
import { SectionForm } from './form/SectionForm.tsx';
import type { WrittenSection } from './writtenSection.ts';

interface OpenEditors {
  /** At most one text of each section. The user writes in the last one, and the others are being saved. */
  texts: readonly EditSelection[];
  /** The section whose form is open. */
  formSectionId?: string;
}

interface EditedPage extends Pick<WrittenSection, 'onNewer'> {
  document?: SummaryDocument;
  /** Whether the page is in editing mode. */
  open: boolean;
  onOpen: () => void;
  onClose: (saved: boolean) => void;
}

const none: OpenEditors = { texts: [] };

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

  return {
    select(selection: EditSelection): void {
      // An editor that is still loading makes way. Otherwise, it would take the focus from the next one later.
      const others = textsBeside(selection.sectionId).filter(({ isLoading }) => !isLoading?.());
      open({ texts: [...others, selection] });
    },

    /** Opens the form of a section after all texts are saved. If a text can't be saved, it gets the focus instead. */
    async openForm(formSectionId: string): Promise<void> {
      const loading = SectionForm.preload();
      if (editors.texts.length > 0)
        await finishDocumentEditing(page.current.document!.document_id).catch(() => {});
      await loading;
      // The user may have opened another text in the meantime.
      if (editors.texts.length > 0) return;
      // A transition keeps the page responsive while a form with hundreds of fields is rendered.
      startTransition(() => open({ texts: [], formSectionId }));
    },

    /** Closes the editor of a section. */
    close(sectionId: string, saved: boolean): void {
      hasSaved ||= saved;
      const texts = textsBeside(sectionId);
      show({ texts });
      if (texts.length > 0) return;
      page.current.onClose(hasSaved);
      hasSaved = false;
    },

    /** Closes all editors. Called when the page has left the editing mode itself. */
    reset: () => show(none),

    shownDocument: () => page.current.document,

    /** Shows a newer version of the summary, unless it lacks a section that is being edited. */
    onNewer(newer: SummaryDocument): void {
      const { texts, formSectionId } = editors;
      const edited = formSectionId ? [formSectionId] : texts.map(({ sectionId }) => sectionId);
      const ids = new Set(newer.sections.map(({ id }) => id));
      if (edited.every((id) => ids.has(id))) page.current.onNewer?.(newer);
    },
  };
}

/** Returns which parts of a summary are being edited, and functions that open and close their editors. */
export function useOpenEditors(current: EditedPage) {
  const { open } = current;
  const [editors, render] = useState(none);
  const page = useLatest(current);
  // oxlint-disable-next-line react/refs -- read when the user does something
  const [actions] = useState(() => createActions(page, render));
  useLayoutEffect(() => {
    if (!open) actions.reset();
  }, [open, actions]);
  return { ...(open ? editors : none), actions };
}
