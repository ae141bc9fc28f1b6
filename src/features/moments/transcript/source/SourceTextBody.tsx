import { type ReactNode, useRef, useState } from 'react';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { useTranslation } from '#texts/texts.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { EditableTranscript } from '#records/transcripts/editableTranscript.ts';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import type { EditingResult } from '#ui/saving/useEnding.ts';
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
  editing: boolean;
  onEdit?: () => void;
  onClose: (result: EditingResult) => Promise<unknown>;
}

/** A text that the user wrote, which becomes an editor where it is clicked. */
export function SourceTextBody({
  momentId,
  transcript,
  markdown,
  editing,
  onEdit,
  onClose,
}: SourceTextBodyProps) {
  const { t } = useTranslation();
  const root = useRef<HTMLDivElement>(null);
  useFocusAfterEditing(root, editing ? '[data-edit-text]' : undefined);
  const [at, setAt] = useState<CaretTarget>();
  const reading = <MarkdownView markdown={markdown} label={t('detail.transcriptTab')} />;
  if (!transcript || (!editing && markdown.length > longestEdited)) return reading;
  return (
    <div ref={root}>
      {editing ? (
        <SourceTextEditor
          momentId={momentId}
          transcript={transcript}
          markdown={markdown}
          at={at}
          reading={reading}
          onClose={(result) => {
            setAt(undefined);
            return onClose(result);
          }}
        />
      ) : (
        <EditableRegion
          label={t('detail.editTranscript')}
          onIntent={() => void SourceTextEditor.preload()}
          onEdit={(clicked) => {
            setAt(clicked);
            onEdit?.();
          }}
        >
          {reading}
        </EditableRegion>
      )}
    </div>
  );
}
