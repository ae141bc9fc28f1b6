import { useState } from 'react';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { type EditingResult, useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import { useEditingInPlace } from '#ui/markdownEditor/useEditingInPlace.ts';
import { saysNothing } from '#ui/markdownEditor/saysNothing.ts';
import { useMarkdownEditor } from '#ui/markdownEditor/useMarkdownEditor.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { transcriptTurn, useTranscriptAutosave } from '../edit/transcriptSaver.ts';

export interface SourceTextEditorProps {
  momentId: number;
  transcript: EditableTranscript;
  markdown: string;
  /** Where the text was clicked. */
  at?: CaretTarget;
  onClose: (result: EditingResult) => unknown;
}

/** The editor of a text that the user wrote, with all that Markdown can say. */
export default function SourceTextEditor({
  momentId,
  transcript,
  markdown,
  at,
  onClose,
}: SourceTextEditorProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [isEmpty, setEmpty] = useState(markdown.trim() === '');
  const editor = useMarkdownEditor({
    initialMarkdown: markdown,
    label: t('detail.editTranscript'),
    placeholder: t('conference.editor.writePlaceholder'),
    onChange(changed) {
      setEmpty(saysNothing(changed));
      autosave.changed();
    },
    onSubmit: () => void finish(),
    isClosed: () => isClosed(),
  });
  function readText(): string {
    if (!editor || editor.isDestroyed) throw new Error('source text editor is gone');
    if (saysNothing(editor)) throw new Error('source text is empty');
    return editor.getMarkdown();
  }
  const autosave = useTranscriptAutosave(
    { momentId, transcript },
    { readValue: readText, showValue: (text) => editor?.showMarkdown(text) },
  );
  const { finish, isClosed, loadLatest } = useCloseAfterSave({
    turn: transcriptTurn(momentId),
    autosave,
    isRefused() {
      if (!editor || !saysNothing(editor)) return false;
      show(t('ui2.sourceEdit.empty'), 'error');
      return true;
    },
    onClose,
    onUnsaved() {
      if (!autosave.conflicted()) show(t('common.saveFailed'), 'error');
    },
  });

  const root = useEditingInPlace({ editor, at, autosave });

  return (
    <div ref={root} className="vl-u2-sedit" {...inlineEditorDismissHandlers(() => void finish())}>
      <MarkdownEditor editor={editor} className="vl-u2-sedit__doc" />
      <EditStatus
        status={autosave.status}
        refusal={isEmpty ? 'ui2.sourceEdit.empty' : undefined}
        quietText="ui2.summaryEdit.autosave"
        conflictText="ui2.sourceEdit.conflict"
        onRetry={() => void autosave.flush()}
        onLoadLatest={loadLatest}
      />
    </div>
  );
}
