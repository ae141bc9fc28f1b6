import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { useColleagueAccess } from '../../colleagueMoments.ts';
import type { TranscriptDraftRow } from './diffTranscriptRows.ts';
import { isBlank } from './draftRows.ts';
import { TranscriptBatchHeader } from './TranscriptBatchHeader.tsx';
import { TranscriptBatchRow } from './TranscriptBatchRow.tsx';
import { TranscriptRewrite } from './TranscriptRewrite.tsx';
import { useTranscriptBatch } from './useTranscriptBatch.ts';

export interface TranscriptBatchEditorProps {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  capabilities: SummaryCapabilities;
  /** The line that the user was reading. The editor scrolls to it. */
  firstSegmentId?: string;
  onSaved: () => void;
  /** Generates the summary again. Set if the summary is outdated and the user may regenerate it. */
  onRegenerate?: () => void;
  onDone: () => void;
}

/** With more lines than this, only the visible ones are rendered, to keep the page fast. */
const maxRenderedLines = 200;

const keyOf = ({ key }: TranscriptDraftRow): string => key;

/** Shows all lines of a transcript as text fields, which are saved together. */
export function TranscriptBatchEditor({
  capabilities,
  firstSegmentId,
  onRegenerate,
  ...input
}: TranscriptBatchEditorProps) {
  const mostLines = capabilities.max_transcript_segments;
  const batch = useTranscriptBatch({ ...input, mostLines });
  const { rows, lines, runId, revision, busy } = batch;
  const { length } = rows;
  const [rewritten, setRewritten] = useState<string>();
  // The back key closes the editor, which saves the changes.
  useNativeBackAction(!busy, input.onDone);

  const list = useRef<ListHandle>(null);
  // Decide this only once. If the kind of list changed, the line that the user is editing would lose the focus.
  const [isWindowed] = useState(length > maxRenderedLines);
  const goToFirst = useEffectEvent(() => {
    const index = rows.findIndex(({ segment_id }) => segment_id === firstSegmentId);
    if (index > 0) list.current!.scrollToIndex(index);
  });
  useEffect(() => goToFirst(), []);

  const isRewritable = capabilities.inline_edit_supported;
  // In a colleague's recording, hide the mark "me", because it means the colleague.
  const isOwn = useColleagueAccess(input.momentId) === undefined;
  /** Changes the lines, and then focuses a control in the line with the index `next`. */
  const changeLines = useCallback((change: () => void, next: number, control: string): void => {
    flushSync(change);
    const drawn = list.current!.element()!;
    drawn.querySelector<HTMLElement>(`[data-line="${next}"] ${control}`)?.focus();
  }, []);
  function save(): void {
    const empty = rows.findIndex(isBlank);
    if (empty < 0) {
      void batch.save();
      return;
    }
    list.current!.scrollToIndex(empty);
    changeLines(batch.refuseEmptyLines, empty, 'textarea');
  }
  // Memoized, so that only the edited line renders while the user types.
  const renderLine = useCallback(
    (row: TranscriptDraftRow, place: number) => {
      const { key, segment_id, text } = row;
      const canRewrite = isRewritable && runId && segment_id;
      return (
        <TranscriptBatchRow
          row={isOwn ? row : { ...row, speaker_subject: undefined }}
          place={place}
          disabled={busy}
          isOnly={length === 1}
          onWrite={(next) => lines.write(key, next)}
          onInsertBelow={() => changeLines(() => lines.insertBelow(key), place + 1, 'textarea')}
          onRemove={() =>
            changeLines(
              () => lines.remove(key),
              Math.min(place, length - 2),
              '.vl-delete-icon-button',
            )
          }
          onRewrite={
            canRewrite ? () => setRewritten(key === rewritten ? undefined : key) : undefined
          }
          rewrite={
            canRewrite && key === rewritten ? (
              <TranscriptRewrite
                text={text}
                disabled={busy}
                target={{
                  kind: 'transcript',
                  run_id: runId,
                  segment_id,
                  expected_transcript_revision: revision,
                }}
                onApply={(next) =>
                  changeLines(
                    () => {
                      lines.write(key, next);
                      setRewritten(undefined);
                    },
                    place,
                    '[aria-expanded]',
                  )
                }
              />
            ) : undefined
          }
        />
      );
    },
    [isRewritable, isOwn, runId, revision, busy, length, rewritten, lines, changeLines],
  );

  return (
    <div className="grid max-w-3xl gap-4">
      <TranscriptBatchHeader batch={batch} onSave={save} onRegenerate={onRegenerate} />
      <AutoWindowedList
        enabled={isWindowed}
        handleRef={list}
        items={rows}
        itemKey={keyOf}
        pinnedIndex={rows.findIndex((row) =>
          rewritten ? row.key === rewritten : batch.refusal && isBlank(row),
        )}
        renderItem={renderLine}
      />
    </div>
  );
}
