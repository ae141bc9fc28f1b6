import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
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

/** CSS selectors of controls in a line. */
const controls = {
  text: 'textarea',
  remove: '.vl-delete-icon-button',
  rewrite: '[aria-expanded]',
};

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
  /** The key of the line whose form for rewriting is open. */
  const [rewrittenKey, setRewrittenKey] = useState<string>();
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

  const canRewrite = capabilities.inline_edit_supported && runId !== '';
  // In a colleague's recording, hide the mark "me", because it means the colleague.
  const isOwn = useColleagueAccess(input.momentId) === undefined;

  /** Changes the lines, and then focuses a control in the line at `index`. */
  const changeLines = useCallback(
    (change: () => void, index: number, control: keyof typeof controls): void => {
      flushSync(change);
      const element = list.current!.element()!;
      element.querySelector<HTMLElement>(`[data-line="${index}"] ${controls[control]}`)?.focus();
    },
    [],
  );
  function save(): void {
    const emptyIndex = rows.findIndex(isBlank);
    if (emptyIndex < 0) {
      void batch.save();
      return;
    }
    list.current!.scrollToIndex(emptyIndex);
    changeLines(batch.refuseEmptyLines, emptyIndex, 'text');
  }

  // These functions are memoized, so that only the edited line renders while the user types.
  const renderRewrite = useCallback(
    ({ key, segment_id = '', text }: TranscriptDraftRow, index: number) => {
      function apply(newText: string): void {
        lines.write(key, newText);
        setRewrittenKey(undefined);
      }
      return (
        <TranscriptRewrite
          text={text}
          disabled={busy}
          target={{
            kind: 'transcript',
            run_id: runId,
            segment_id,
            expected_transcript_revision: revision,
          }}
          onApply={(newText) => changeLines(() => apply(newText), index, 'rewrite')}
        />
      );
    },
    [runId, revision, busy, lines, changeLines],
  );
  const renderLine = useCallback(
    (row: TranscriptDraftRow, index: number) => {
      const { key, segment_id } = row;
      const isRewritable = canRewrite && segment_id !== undefined;
      const isRewritten = key === rewrittenKey;
      const indexAfterRemoval = Math.min(index, length - 2);
      return (
        <TranscriptBatchRow
          row={isOwn ? row : { ...row, speaker_subject: undefined }}
          index={index}
          disabled={busy}
          isOnly={length === 1}
          onWrite={(text) => lines.write(key, text)}
          onInsertBelow={() => changeLines(() => lines.insertBelow(key), index + 1, 'text')}
          onRemove={() => changeLines(() => lines.remove(key), indexAfterRemoval, 'remove')}
          onRewrite={
            isRewritable ? () => setRewrittenKey(isRewritten ? undefined : key) : undefined
          }
          rewrite={isRewritable && isRewritten ? renderRewrite(row, index) : undefined}
        />
      );
    },
    [canRewrite, isOwn, busy, length, rewrittenKey, lines, changeLines, renderRewrite],
  );

  return (
    <div className="grid max-w-3xl gap-4">
      <TranscriptBatchHeader batch={batch} onSave={save} onRegenerate={onRegenerate} />
      <AutoWindowedList
        enabled={isWindowed}
        handleRef={list}
        items={rows}
        itemKey={keyOf}
        // Keep the line with the open form, or the empty line that can't be saved, mounted while the user scrolls.
        pinnedIndex={rows.findIndex((row) =>
          rewrittenKey ? row.key === rewrittenKey : batch.refusal && isBlank(row),
        )}
        renderItem={renderLine}
      />
    </div>
  );
}
