import { startTransition, useLayoutEffect, useRef, useState } from 'react';
import {
  finishDocumentEditing,
  isDocumentHeld,
  withDocumentLock,
} from '#ui/saving/documentTurns.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import { releaseEarlierHolds, releaseKeyboardHolds } from '#ui/markdownEditor/keyboardHold.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import type { EditSelection } from './editingContext.ts';
import { useFrozen } from './useFrozen.ts';
import { type KeepWords, useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';

/** What the user wants to edit: a text in place, or a section in its form. */
interface Wanted {
  selection?: EditSelection;
  formSectionId?: string;
}

interface EditSwitchingOptions {
  document?: SummaryDocument;
  open: boolean;
  onOpen: () => void;
  onClose: (saved: boolean) => unknown;
}

interface Current extends EditSwitchingOptions {
  selection?: EditSelection;
}

const nothing = async () => {};
const isWanted = ({ selection, formSectionId }: Wanted): boolean =>
  selection !== undefined || formSectionId !== undefined;

function createSwitch(
  now: { current: Current },
  want: (target: Wanted) => void,
  keepWords: KeepWords,
) {
  let next: Wanted = {};

  function edit(target: Wanted): void {
    // If the page has closed the last editor itself, `next` is outdated.
    if (!now.current.selection) next = {};
    want(target);
    now.current.onOpen();
    // Load the code for saving now. While the browser closes a page, there is no time to load code.
    void preloadApi(summaryDocumentsApi);
  }

  /** Opens another editor after the current editor has saved and closed. */
  function editNext(target: Wanted): void {
    const { document_id } = now.current.document!;
    if (!isDocumentHeld(document_id)) return edit(target);
    next = target;
    // If the current editor can't save, the next editor doesn't open. Offer to copy the text that the user has already
    // typed for the next editor.
    finishDocumentEditing(document_id).catch(() => keepWords(releaseKeyboardHolds()));
  }

  return {
    async select(selection: EditSelection): Promise<void> {
      const { selection: current, document } = now.current;
      const isSame = current?.sectionId === selection.sectionId && current.key === selection.key;
      if (!isSame) keepWords(releaseEarlierHolds());
      if (current && current.sectionId !== selection.sectionId) {
        editNext({ selection });
        return;
      }
      // If the user has just ticked a task, wait until this is saved, because it changes the document.
      if (!current && document) await withDocumentLock(document.document_id, nothing);
      edit({ selection });
    },

    openForm(formSectionId: string): void {
      if (now.current.selection) editNext({ formSectionId });
      // A transition keeps the page responsive while a form with hundreds of fields is rendered.
      else startTransition(() => edit({ formSectionId }));
    },

    async close(saved: boolean): Promise<void> {
      await now.current.onClose(saved);
      const target = next;
      next = {};
      want(target);
      if (isWanted(target)) now.current.onOpen();
    },
  };
}

/** Lets the user edit one section at a time. The current editor saves and closes before another editor opens. */
export function useEditSwitching(options: EditSwitchingOptions) {
  const { document, open } = options;
  const [{ selection: wanted, formSectionId }, want] = useState<Wanted>({});
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    // The page has left the editing mode.
    if (!open) want({});
  }
  const selection = open ? wanted : undefined;
  const revision = useFrozen(selection?.sectionId, document?.revision ?? 0);

  const keepWords = useUnsavedTextToast();
  const now = useRef<Current>(options);
  useLayoutEffect(() => {
    now.current = { ...options, selection };
  });
  // oxlint-disable-next-line react/refs -- read when the user does something
  const [actions] = useState(() => createSwitch(now, want, keepWords));
  return { selection, formSectionId, revision, actions };
}
