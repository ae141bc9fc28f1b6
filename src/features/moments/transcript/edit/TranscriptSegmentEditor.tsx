import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { inlineEditorDismissHandlers } from '#ui/markdownEditor/inlineEditorDismissHandlers.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { useAutosave } from '#ui/saving/useAutosave.ts';
import { type EditingResult, useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import './transcriptEdit.css';
import { createSegmentSaver, transcriptDocumentId } from './transcriptSaver.ts';

/** The segment that is being edited, and the transcript at the time when the editor was opened. */
export interface EditedSegment {
  transcript: EditableTranscript;
  segment: EditableTranscriptSegment;
  /** Position in the text that the user clicked. If undefined, the caret goes to the end. */
  offset?: number;
}

interface TranscriptSegmentEditorProps {
  momentId: number;
  edited: EditedSegment;
  onClose: (result: EditingResult) => void;
}

/** Returns the text as a text field contains it. */
const withLineFeeds = (text: string): string => text.replace(/\r\n?/g, '\n');
const isBlank = (text: string): boolean => text.trim() === '';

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

  const autosave = useAutosave({
    createSaver: () => createSegmentSaver({ momentId, transcript }, segment.segment_id),
    readValue() {
      if (isBlank(written.current)) throw new Error('The text is empty');
      // White space at the end is invisible, and isn't a correction.
      return written.current.trimEnd();
    },
  });
  const { finish, stay, loadLatest } = useCloseAfterSave({
    documentId: transcriptDocumentId(momentId),
    root,
    autosave,
    isRefused: () => isBlank(written.current),
    onClose,
    focusText: () => field.current?.focus(),
  });

  function change(next: string): void {
    written.current = next;
    setText(next);
    autosave.changed();
  }

  const begin = useEffectEvent(() => {
    // The service already has this text, so it isn't saved until the user changes it.
    autosave.prime(text.trimEnd());
    if (offset === undefined) root.current!.scrollIntoView({ block: 'nearest' });
    field.current!.focus({ preventScroll: true });
    const caret = withLineFeeds(segment.text.slice(0, offset)).length;
    field.current!.setSelectionRange(caret, caret);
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
        {/* This invisible copy makes the text field as high as its text. U+200B gives an empty last line its height. */}
        <span aria-hidden>{text}&#8203;</span>
        <textarea
          ref={field}
          rows={1}
          aria-label={t('detail.editTranscript')}
          aria-invalid={isBlank(text)}
          value={text}
          onChange={({ target }) => change(target.value)}
          onKeyDown={finishByKey}
        />
      </div>
      <EditStatus
        status={autosave.status}
        refusal={isBlank(text) ? 'ui2.sourceEdit.empty' : undefined}
        quietText="ui2.summaryEdit.autosave"
        conflictText="ui2.sourceEdit.conflict"
        onRetry={() => void finish()}
        onLoadLatest={loadLatest}
      />
    </div>
  );
}
