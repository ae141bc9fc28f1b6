/*
 * Edits one text of a summary, either as a heading without Markdown or as an item with it. Each
 * change goes to the parent as a string, and the parent is also told when the editing ends: on
 * submit, or when the new editor cannot take the focus.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { focusEditorAtCaret } from '#ui/markdownEditor/focusEditorAtCaret.ts';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import {
  type MarkdownEditorHandle,
  useMarkdownEditor,
} from '#ui/markdownEditor/useMarkdownEditor.ts';

export interface SummaryTextEditorProps {
  text: string;
  /** Whether the text is a single line without Markdown. */
  heading: boolean;
  at?: CaretTarget;
  label: string;
  onChange: (text: string) => void;
  onFinish: () => void;
}

/**
 * Takes the blanks around a break too, so that "Plan \n  B" becomes "Plan B".
 */
const lineBreaks = /\s*[\r\n]\s*/g;

export function SummaryTextEditor({
  text,
  heading,
  at,
  label,
  onChange,
  onFinish,
}: SummaryTextEditorProps) {
  const root = useRef<HTMLDivElement>(null);
  const inline = heading ? 'heading' : 'item';
  const textOf = (editor: MarkdownEditorHandle) =>
    heading ? editor.getText().replaceAll(lineBreaks, ' ') : editor.getMarkdown();
  const editor = useMarkdownEditor({
    initialMarkdown: text,
    label,
    inline,
    onChange: (changed) => onChange(textOf(changed)),
    onSubmit: onFinish,
  });
  // An effect event sees the latest `at` and `onFinish`, so that only a new editor, and not a new
  // callback, moves the caret.
  const begin = useEffectEvent((opened: MarkdownEditorHandle) => {
    if (!at) root.current?.scrollIntoView({ block: 'nearest' });
    if (!focusEditorAtCaret(opened, at)) onFinish();
  });
  useEffect(() => {
    if (editor) begin(editor);
  }, [editor]);
  return (
    <div ref={root}>
      <MarkdownEditor editor={editor} inline={inline} />
    </div>
  );
}
