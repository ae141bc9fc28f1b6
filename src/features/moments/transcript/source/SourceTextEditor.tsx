import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { AutosavedMarkdownEditor } from '#ui/markdownEditor/AutosavedMarkdownEditor.tsx';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import type { EditingResult } from '#ui/saving/useCloseAfterSave.ts';
import { createNoteSaver, transcriptDocumentId } from '../edit/transcriptSaver.ts';

export interface SourceTextEditorProps {
  momentId: number;
  transcript: EditableTranscript;
  markdown: string;
  /** The place in the text that the user clicked. */
  at?: CaretTarget;
  onClose: (result: EditingResult) => unknown;
  /** Opens the editor again with the newest text. */
  onReplaced: (at?: CaretTarget) => void;
}

/** Edits a text that the user wrote. */
export default function SourceTextEditor({ momentId, transcript, ...text }: SourceTextEditorProps) {
  const { t } = useTranslation();
  return (
    <AutosavedMarkdownEditor
      {...text}
      label={t('detail.editText')}
      documentId={transcriptDocumentId(momentId)}
      createSaver={() => createNoteSaver({ momentId, transcript }, text.markdown)}
      conflictText="ui2.sourceEdit.conflict"
    />
  );
}
