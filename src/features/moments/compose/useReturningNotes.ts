import { useEffectEvent, useLayoutEffect } from 'react';
import type { MarkdownEditorHandle } from '#ui/markdownEditor/useMarkdownEditor.ts';
import { joinNotes, type NoteDraft } from './noteDrafts.ts';
import { receiveUnsavedNotes } from './pendingNotes.ts';
import type { useNoteDraft } from './useNoteDraft.ts';

/** Puts notes that couldn't be saved in front of the text that the user has written since. */
export function useReturningNotes(
  { title, folder, change }: ReturnType<typeof useNoteDraft>,
  /** Undefined while the text may not be changed. */
  editor?: MarkdownEditorHandle,
): void {
  const putBack = useEffectEvent((unsaved: NoteDraft) => {
    const joined = joinNotes(unsaved, { title, folder, markdown: '' });
    editor!.insertMarkdown(joined.markdown);
    change({ ...joined, markdown: editor!.getMarkdown() });
  });
  useLayoutEffect(
    () => (editor ? receiveUnsavedNotes((unsaved) => putBack(unsaved)) : undefined),
    [editor],
  );
}
