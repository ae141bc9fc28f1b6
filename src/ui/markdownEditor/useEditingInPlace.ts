import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { CaretTarget } from './caretTarget.ts';
import { focusEditorAtCaret } from './focusEditorAtCaret.ts';
import type { MarkdownEditorHandle } from './useMarkdownEditor.ts';

interface EditingInPlace {
  /** The element around the editor. */
  root: RefObject<HTMLElement | null>;
  editor?: MarkdownEditorHandle;
  /** Where the user has clicked in the text. */
  at?: CaretTarget;
  autosave: { prime: (saved: string) => void; flush: () => Promise<boolean> };
  /** Closes the editor. */
  finish: () => void;
}

/** Puts the caret where the user has clicked, and saves the text whenever the editor loses the focus. */
export function useEditingInPlace({
  root,
  editor,
  at,
  autosave: { prime, flush },
  finish,
}: EditingInPlace): void {
  const begin = useEffectEvent((opened: MarkdownEditorHandle) => {
    // Use the text as the editor writes it, because a small difference from the stored text would count as a change.
    prime(opened.getMarkdown());
    if (!at) root.current?.scrollIntoView({ block: 'nearest' });
    if (!focusEditorAtCaret(opened, at)) finish();
  });
  useEffect(() => {
    if (!editor) return undefined;
    begin(editor);
    const save = () => void flush();
    editor.on('blur', save);
    return () => void editor.off('blur', save);
  }, [editor, flush]);
}
