import { type ReactNode, useRef } from 'react';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import type { TranscriptEditing } from '../edit/useTranscriptEditing.ts';
import type { SourceTextEditorProps } from './SourceTextEditor.tsx';

/** A click into more than that would hold up the page for many seconds. */
const longestEdited = 1_000_000;

interface WithReading {
  /** Shown until the editor has loaded. */
  reading: ReactNode;
}

const SourceTextEditor = lazyPart<SourceTextEditorProps & WithReading>(
  'source-text-editor',
  async () => (await import('./SourceTextEditor.tsx')).default,
  ({ reading }) => reading,
);

interface SourceTextBodyProps {
  momentId: number;
  /** Takes what is written. Without it the text can only be read. */
  transcript?: EditableTranscript;
  markdown: string;
  editing: TranscriptEditing;
}

/** A text that the user wrote, which becomes an editor where it is clicked. */
export function SourceTextBody({ momentId, transcript, markdown, editing }: SourceTextBodyProps) {
  const { t } = useTranslation();
  const root = useRef<HTMLDivElement>(null);
  const edited = editing.edited?.kind === 'text' ? editing.edited : undefined;
  useFocusAfterEditing(root, edited && '[data-edit-text]');
  const reading = <MarkdownView markdown={markdown} label={t('detail.transcriptTab')} />;
  if (!transcript || (!edited && markdown.length > longestEdited)) return reading;
  return (
    <div ref={root}>
      {edited ? (
        <SourceTextEditor
          momentId={momentId}
          transcript={transcript}
          markdown={markdown}
          at={edited.at}
          reading={reading}
          onClose={editing.close}
        />
      ) : (
        <EditableRegion
          label={t('detail.editTranscript')}
          onIntent={() => void SourceTextEditor.preload()}
          onEdit={editing.editText}
        >
          {reading}
        </EditableRegion>
      )}
    </div>
  );
}
