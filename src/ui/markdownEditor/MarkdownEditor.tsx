import type { Node } from '@tiptap/pm/model';
import { EditorContent, useEditorState } from '@tiptap/react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { cn } from '#ui/base/cn.ts';
import '#ui/markdown/markdown.css';
import './editor.css';
import type { InlineMode } from './editorExtensions.ts';
import { MarkdownBubbleToolbar } from './MarkdownBubbleToolbar.tsx';
import { MarkdownSlashMenu } from './MarkdownSlashMenu.tsx';
import type { MarkdownEditorHandle } from './useMarkdownEditor.ts';

interface MarkdownEditorProps {
  editor?: MarkdownEditorHandle;
  className?: string;
  inline?: InlineMode;
}

/**
 * Returns the beginning of a text. This is enough to recognize Japanese, and fast enough to run after each key, even in
 * a long text.
 */
const beginningOf = (text?: Node): string =>
  text?.textBetween(0, Math.min(text.content.size, 1000)) ?? '';

/** Shows an editor with its toolbar and menu. */
export function MarkdownEditor({ editor, className, inline }: MarkdownEditorProps) {
  const isEmpty = useEditorState({
    editor: editor ?? null,
    selector: (state) => state.editor?.isEmpty,
  });
  const japanese = useEditorState({
    editor: editor ?? null,
    selector: (state) => isJapanese(beginningOf(state.editor?.state.doc)),
  });
  if (!editor) return null;
  return (
    <div
      className={cn('vl-u2-md', japanese && 'vl-japanese', className)}
      data-empty={isEmpty || undefined}
    >
      <EditorContent editor={editor} />
      {inline !== 'heading' && <MarkdownBubbleToolbar editor={editor} inline={inline} />}
      {!inline && <MarkdownSlashMenu editor={editor} />}
    </div>
  );
}
