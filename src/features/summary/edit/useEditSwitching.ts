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

/** What the user wants to edit: a text where it stands, or a section in its form. */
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
    // Where the page itself has closed the editor, nobody waits any more.
    if (!now.current.selection) next = {};
    want(target);
    now.current.onOpen();
    // A page that is closed has no time left to load how to save.
    void preloadApi(summaryDocumentsApi);
  }

  /** Saves and closes the open editor first. An editor that has not loaded yet holds nothing to save. */
  function editNext(target: Wanted): void {
    const { document_id } = now.current.document!;
    if (!isDocumentHeld(document_id)) return edit(target);
    next = target;
    // If this editor stays open, the text that was typed for the next one has no place.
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
      // A task that was just ticked changes the document first.
      if (!current && document) await withDocumentLock(document.document_id, nothing);
      edit({ selection });
    },

    openForm(formSectionId: string): void {
      if (now.current.selection) editNext({ formSectionId });
      // A form of hundreds of fields is drawn while the page goes on.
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

/** Lets one section be edited at a time. Whoever goes to another finishes the first: saved, closed, read anew. */
export function useEditSwitching(options: EditSwitchingOptions) {
  const { document, open } = options;
  const [{ selection: wanted, formSectionId }, want] = useState<Wanted>({});
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    // The page has closed the editor.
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
