import { type ComponentProps, useCallback, useMemo, useRef } from 'react';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import { TranscriptPanel } from '../TranscriptPanel.tsx';
import { spokenSegments } from '../transcriptRows.ts';
import { EditableLine, OpenLinesContext } from './EditableLine.tsx';
import type { EditedSegment } from './TranscriptSegmentEditor.tsx';
import type { TranscriptEditing } from './useTranscriptEditing.ts';

interface DocumentTranscriptProps extends Omit<
  ComponentProps<typeof TranscriptPanel>,
  'editable' | 'transcript'
> {
  momentId: number;
  transcript: EditableTranscript;
  editing: TranscriptEditing;
  canEdit: boolean;
}

const noLines: readonly EditedSegment[] = [];

/** Adds the lines that another person has deleted while the user is editing them, so that their editors stay open. */
function withOpenLines(
  transcript: EditableTranscript,
  lines: readonly EditedSegment[],
): EditableTranscript {
  const ids = new Set(transcript.segments.map(({ segment_id }) => segment_id));
  const deleted = lines.flatMap(({ segment }) => (ids.has(segment.segment_id) ? [] : segment));
  if (deleted.length === 0) return transcript;
  const segments = [...transcript.segments];
  for (const segment of deleted) {
    const next = segments.findIndex(({ start_ms }) => start_ms > segment.start_ms);
    segments.splice(next < 0 ? segments.length : next, 0, segment);
  }
  return { ...transcript, segments };
}

/** Shows a transcript. A click on a text opens an editor in its place. */
export function DocumentTranscript({
  momentId,
  transcript,
  editing,
  canEdit,
  ...panel
}: DocumentTranscriptProps) {
  const rootRef = useRef<HTMLDivElement>(null);
  const openLines = editing.edited?.kind === 'lines' ? editing.edited.lines : noLines;
  /** The line in which the user writes. The other open lines are being saved. */
  const writtenId = openLines.at(-1)?.segment.segment_id;
  useFocusAfterEditing(
    rootRef,
    writtenId && `[data-segment-id="${CSS.escape(writtenId)}"] [data-edit-text]`,
  );
  const shownTranscript = useMemo(
    () => withOpenLines(transcript, openLines),
    [transcript, openLines],
  );
  // Open lines stay mounted when the user scrolls away, so that their editors stay open.
  const pinnedIndex = useMemo(() => {
    const ids = spokenSegments(shownTranscript).map(({ segment_id }) => segment_id);
    return openLines.map(({ segment }) => ids.indexOf(segment.segment_id));
  }, [shownTranscript, openLines]);

  const latestEditing = useLatest(editing);
  // Memoized, because a new function would make every row render again.
  const renderSpeech = useCallback(
    (segment: EditableTranscriptSegment) => (
      <EditableLine
        momentId={momentId}
        segment={segment}
        canEdit={canEdit}
        editing={latestEditing}
      />
    ),
    [momentId, canEdit, latestEditing],
  );
  return (
    <div ref={rootRef}>
      <OpenLinesContext value={openLines}>
        <TranscriptPanel
          {...panel}
          documentLayout
          editable={shownTranscript}
          renderSpeech={renderSpeech}
          pinnedIndex={pinnedIndex}
        />
      </OpenLinesContext>
    </div>
  );
}
