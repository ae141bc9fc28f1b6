import { type ReactNode, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { TranscriptEditing } from '../edit/useTranscriptEditing.ts';
import type { SourceTextEditorProps } from './SourceTextEditor.tsx';

/** The longest text that can be edited, in characters. A longer text would block the page for many seconds. */
const longestEdited = 1_000_000;

interface WithReading {
  /** Shown until the editor has loaded. Can be clicked again, because a double click opens the editor twice. */
  reading: ReactNode;
}

const SourceTextEditor = lazyPart<SourceTextEditorProps & WithReading>(
  'source-text-editor',
  async () => (await import('./SourceTextEditor.tsx')).default,
  ({ reading }) => reading,
);

interface SourceTextBodyProps {
  momentId: number;
  /** The transcript to which edits are saved. Undefined if the text is read-only. */
  transcript?: EditableTranscript;
  markdown: string;
  editing: TranscriptEditing;
}

/** Shows a text that the user wrote. A click opens the editor in its place. */
export function SourceTextBody({ momentId, transcript, markdown, editing }: SourceTextBodyProps) {
  const { t } = useTranslation();
  const root = useRef<HTMLDivElement>(null);
  const edited = editing.edited?.kind === 'text' ? editing.edited : undefined;
  useFocusAfterEditing(root, edited && '[data-edit-text]');
  const text = <MarkdownView markdown={markdown} label={t('detail.textTab')} />;
  if (!transcript || (!edited && markdown.length > longestEdited)) return text;
  const reading = (
    <EditableRegion
      label={t('detail.editText')}
      onIntent={() => void SourceTextEditor.preload()}
      onEdit={editing.editText}
    >
      {text}
    </EditableRegion>
  );
  return (
    <div ref={root}>
      {edited ? (
        <SourceTextEditor
          key={edited.revision}
          momentId={momentId}
          transcript={transcript}
          markdown={markdown}
          at={edited.at}
          reading={reading}
          onClose={editing.close}
          onReplaced={editing.editText}
        />
      ) : (
        reading
      )}
    </div>
  );
}
