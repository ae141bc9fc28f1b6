import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import type { CaretTarget } from './caretTarget.ts';
import { focusEditorAtCaret } from './focusEditorAtCaret.ts';
import type { MarkdownEditorHandle } from './useMarkdownEditor.ts';

interface EditingInPlace {
  editor?: MarkdownEditorHandle;
  /** Where the text was clicked. */
  at?: CaretTarget;
  autosave: { prime: (saved: string) => void; flush: () => Promise<boolean> };
}

/**
 * Lets the user write on where they clicked, and saves whenever they look elsewhere. Returns the place for the element
 * around the editor.
 */
export function useEditingInPlace({
  editor,
  at,
  autosave: { prime, flush },
}: EditingInPlace): RefObject<HTMLDivElement | null> {
  const root = useRef<HTMLDivElement>(null);
  const begin = useEffectEvent((opened: MarkdownEditorHandle) => {
    // Written by the editor, the same text can look a little different.
    prime(opened.getMarkdown());
    if (!at) root.current?.scrollIntoView({ block: 'nearest' });
    focusEditorAtCaret(opened, at);
  });
  useEffect(() => {
    if (!editor) return undefined;
    begin(editor);
    const save = () => void flush();
    editor.on('blur', save);
    return () => void editor.off('blur', save);
  }, [editor, flush]);
  return root;
}
