import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import { useEditingInPlace } from '#ui/markdownEditor/useEditingInPlace.ts';
import { saysNothing } from '#ui/markdownEditor/saysNothing.ts';
import { useMarkdownEditor } from '#ui/markdownEditor/useMarkdownEditor.ts';
import type { SummarySection } from '#models/summary/records.ts';
import type { SummaryEditing } from './editingContext.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { useFinishing } from './useFinishing.ts';
import { createMainTextSaver } from './templateSaver.ts';
import { useAutosave } from '#ui/saving/useAutosave.ts';

export interface SummaryInlineEditorProps {
  editing: SummaryEditing;
  section: SummarySection<'full_content'>;
  at?: CaretTarget;
}

/** The editor of the main text of a summary, with all that Markdown can say. */
export function SummaryInlineEditor({ editing, section, at }: SummaryInlineEditorProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const [isEmpty, setEmpty] = useState(false);
  const editor = useMarkdownEditor({
    initialMarkdown: section.content,
    label: t('detail.editSummary'),
    placeholder: t('conference.editor.writePlaceholder'),
    onChange(changed) {
      setEmpty(saysNothing(changed));
      autosave.changed();
    },
    onSubmit: () => void finish(),
    isClosed: () => isClosed(),
  });
  const autosave = useAutosave({
    createSaver: () => createMainTextSaver({ ...editing, section }),
    readValue() {
      if (!editor || editor.isDestroyed) throw new Error('summary editor is gone');
      if (saysNothing(editor)) throw new Error('main text is empty');
      return editor.getMarkdown();
    },
    showValue: (text) => editor?.showMarkdown(text),
  });
  const { finish, isClosed, loadLatest } = useFinishing({
    editing,
    autosave,
    active: true,
    isRefused() {
      if (!editor || !saysNothing(editor)) return false;
      showToast(t('ui2.sourceEdit.empty'), 'error');
      return true;
    },
    onUnsaved() {
      if (!autosave.conflicted()) showToast(t('common.saveFailed'), 'error');
    },
  });

  const root = useEditingInPlace({ editor, at, autosave });

  return (
    <div ref={root} {...inlineEditorDismissHandlers(() => void finish())}>
      <MarkdownEditor editor={editor} />
      <EditStatus
        status={autosave.status}
        refusal={isEmpty ? 'ui2.sourceEdit.empty' : undefined}
        quietText="ui2.summaryEdit.autosave"
        onRetry={() => void autosave.flush()}
        onLoadLatest={loadLatest}
      />
    </div>
  );
}
