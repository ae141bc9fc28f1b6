/*
 * Edits the source in a Markdown editor that holds the text itself; the draft gets only a function
 * to read it.
 */
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import { useMarkdownEditor } from '#ui/markdownEditor/useMarkdownEditor.ts';
import type { SourceEditorProps } from './HtmlSourceEditor.tsx';

export function MarkdownSourceEditor({ panel, source }: SourceEditorProps) {
  const { t } = useTranslation();
  const { draft, saving } = panel;
  // Prefers text from the draft, so a remount continues with the unsaved text.
  const [initial] = useState(() => draft.readText?.() ?? source);
  const editor = useMarkdownEditor({
    initialMarkdown: initial,
    label: t('assistant.artifacts.panel.sourceLabel'),
    placeholder: t('assistant.artifacts.panel.placeholder'),
    onChange: () => draft.changeText(readText),
    onSubmit: () => void panel.save(),
    isClosed: () => saving,
  });
  // Produces the Markdown only when the draft asks for it. Changes come from the editor, so it
  // exists by then.
  const readText = useCallback(() => editor!.getMarkdown(), [editor]);
  useEffect(() => void editor?.commands.focus('end', { scrollIntoView: false }), [editor]);
  return <MarkdownEditor editor={editor} className="min-h-0 flex-1 overflow-y-auto px-5 py-5" />;
}
