import { type ComponentProps, useCallback, useRef } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { EditableRegion } from '#ui/markdownEditor/EditableRegion.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { DocumentText } from '../DocumentText.tsx';
import { TranscriptPanel } from '../TranscriptPanel.tsx';
import { spokenSegments } from '../transcriptRows.ts';
import { TranscriptSegmentEditor } from './TranscriptSegmentEditor.tsx';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import type { TranscriptEditing } from './useTranscriptEditing.ts';

/** The longest line that can be edited, in characters. A longer line would block the page for many seconds. */
const longestEdited = 200_000;

interface DocumentTranscriptProps extends Omit<
  ComponentProps<typeof TranscriptPanel>,
  'editable' | 'transcript'
> {
  momentId: number;
  transcript: EditableTranscript;
  editing: TranscriptEditing;
  canEdit: boolean;
}

/** Shows a transcript. A click on a text opens an editor in its place. */
export function DocumentTranscript({
  momentId,
  transcript,
  editing,
  canEdit,
  ...panel
}: DocumentTranscriptProps) {
  const { t } = useTranslation();
  const rootRef = useRef<HTMLDivElement>(null);
  const edited = editing.edited?.kind === 'line' ? editing.edited.line : undefined;
  const editedId = edited?.segment.segment_id;
  useFocusAfterEditing(
    rootRef,
    editedId && `[data-segment-id="${CSS.escape(editedId)}"] [data-edit-text]`,
  );
  // If another person deletes the segment that the user is editing, show the old transcript until the editor closes.
  const isGone = edited && transcript.segments.every(({ segment_id }) => segment_id !== editedId);
  const shown = isGone ? edited.transcript : transcript;
  const pinnedIndex = edited
    ? spokenSegments(shown).findIndex(({ segment_id }) => segment_id === editedId)
    : undefined;

  const actions = useLatest(editing);
  // Memoized, because a new function would make every row render again.
  const renderSpeech = useCallback(
    ({ segment_id, text }: EditableTranscriptSegment) => {
      if (segment_id === edited?.segment.segment_id)
        return (
          <TranscriptSegmentEditor
            momentId={momentId}
            edited={edited}
            onClose={(result) => actions.current.close(result)}
          />
        );
      if (!canEdit || text.length > longestEdited) return undefined;
      return (
        <EditableRegion
          className="vl-transcript-document__text"
          label={t('detail.editTranscript')}
          onEdit={(at) => actions.current.editLine(segment_id, at?.exactOffset)}
        >
          <DocumentText text={text} />
        </EditableRegion>
      );
    },
    [momentId, edited, canEdit, t, actions],
  );
  return (
    <div ref={rootRef}>
      <TranscriptPanel
        {...panel}
        documentLayout
        editable={shown}
        renderSpeech={renderSpeech}
        pinnedIndex={pinnedIndex}
      />
    </div>
  );
}
