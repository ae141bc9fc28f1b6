import { EditorContent, useEditorState } from '@tiptap/react';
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

/** The text of an editor, with what its user needs to format it. */
export function MarkdownEditor({ editor, className, inline }: MarkdownEditorProps) {
  const isEmpty = useEditorState({
    editor: editor ?? null,
    selector: (state) => state.editor?.isEmpty,
  });
  if (!editor) return null;
  return (
    <div className={cn('vl-u2-md', className)} data-empty={isEmpty || undefined}>
      <EditorContent editor={editor} />
      {inline !== 'heading' && <MarkdownBubbleToolbar editor={editor} inline={inline} />}
      {!inline && <MarkdownSlashMenu editor={editor} />}
    </div>
  );
}
