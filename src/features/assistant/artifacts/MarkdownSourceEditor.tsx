import { useEffect, useEffectEvent } from 'react';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import { useMarkdownEditor } from '#ui/markdownEditor/useMarkdownEditor.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SourceEditorProps } from './HtmlSourceEditor.tsx';

export function MarkdownSourceEditor({ panel, source }: SourceEditorProps) {
  const { t } = useTranslation();
  const { draft, saving } = panel;
  const editor = useMarkdownEditor({
    initialMarkdown: draft.text ?? source,
    label: t('assistant.artifacts.panel.sourceLabel'),
    placeholder: t('assistant.artifacts.panel.placeholder'),
    onChange: draft.markTyped,
    onSubmit: () => void panel.save(),
    isClosed: () => saving,
  });
  const begin = useEffectEvent(() => {
    draft.bindEditor(() => editor!.getMarkdown());
    editor!.commands.focus('end', { scrollIntoView: false });
  });
  const end = useEffectEvent(() => draft.bindEditor());
  useEffect(() => {
    if (!editor) return undefined;
    begin();
    return () => end();
  }, [editor]);
  return <MarkdownEditor editor={editor} className="min-h-0 flex-1 overflow-y-auto px-5 py-5" />;
}
