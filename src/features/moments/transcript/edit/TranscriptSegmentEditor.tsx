import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { useAutosave } from '#ui/saving/useAutosave.ts';
import { type EditingResult, useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import './transcriptEdit.css';
import { createTextSaver, transcriptDocumentId } from './transcriptSaver.ts';

/** The segment that is being edited, and the transcript at the time when the editor was opened. */
export interface EditedSegment {
  transcript: EditableTranscript;
  segment: EditableTranscriptSegment;
  /** Position in the text that the user clicked. */
  offset?: number;
}

interface TranscriptSegmentEditorProps {
  momentId: number;
  edited: EditedSegment;
  onClose: (result: EditingResult) => void;
}

const withLineFeeds = (text: string): string => text.replace(/\r\n?/g, '\n');

/** Edits the text of one segment, in place of that text. */
export function TranscriptSegmentEditor({
  momentId,
  edited: { transcript, segment, offset },
  onClose,
}: TranscriptSegmentEditorProps) {
  const { t } = useTranslation();
  const root = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const [text, setText] = useState(() => withLineFeeds(segment.text));
  /** The newest text of the editor. The state `text` changes only with the next render. */
  const written = useRef(text);
  const isBlank = text.trim() === '';

  const autosave = useAutosave({
    createSaver: () => createTextSaver({ momentId, transcript, segmentId: segment.segment_id }),
    readValue() {
      // White space at the end is invisible, and isn't a correction.
      const words = written.current.trimEnd();
      if (words === '') throw new Error('empty transcript segment');
      return words;
    },
  });
  const { finish, stay, loadLatest } = useCloseAfterSave({
    documentId: transcriptDocumentId(momentId),
    root,
    autosave,
    isRefused: () => written.current.trim() === '',
    onClose,
    focusText: () => field.current?.focus(),
  });

  function change(next: string): void {
    written.current = next;
    setText(next);
    autosave.changed();
  }

  const begin = useEffectEvent(() => {
    autosave.prime(text.trimEnd());
    const box = field.current!;
    if (offset === undefined) root.current!.scrollIntoView({ block: 'nearest' });
    box.focus({ preventScroll: true });
    const caret =
      offset === undefined ? text.length : withLineFeeds(segment.text.slice(0, offset)).length;
    box.setSelectionRange(caret, caret);
  });
  useEffect(() => begin(), []);

  function finishByKey(event: KeyboardEvent): void {
    const { key, metaKey, ctrlKey, nativeEvent } = event;
    const isDone = key === 'Escape' || (key === 'Enter' && (metaKey || ctrlKey));
    if (!isDone || isComposing(nativeEvent)) return;
    event.preventDefault();
    event.stopPropagation();
    void finish();
  }
  const { onFocus, onBlur } = inlineEditorDismissHandlers({ finish, stay });
  return (
    <div ref={root} className="vl-transcript-document__editor" onFocus={onFocus} onBlur={onBlur}>
      <div className="vl-transcript-document__field vl-transcript-document__text">
        <span aria-hidden>{text}&#8203;</span>
        <textarea
          ref={field}
          rows={1}
          aria-label={t('detail.editTranscript')}
          aria-invalid={isBlank}
          value={text}
          onChange={({ target }) => change(target.value)}
          onKeyDown={finishByKey}
        />
      </div>
      <EditStatus
        status={autosave.status}
        refusal={isBlank ? 'ui2.sourceEdit.empty' : undefined}
        quietText="ui2.summaryEdit.autosave"
        conflictText="ui2.sourceEdit.conflict"
        onRetry={() => void finish()}
        onLoadLatest={loadLatest}
      />
    </div>
  );
}
