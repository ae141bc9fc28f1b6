import { type Ref, useMemo, useState } from 'react';
import { useToneClass } from '#ui/environment/personTones.ts';
import { GroupedList } from '#ui/list/GroupedList.tsx';
import type { ListHandle, ListProps } from '#ui/list/listProps.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';
import type { TranscriptRow } from './transcriptRows.ts';
import { type TranscriptRowActions, TranscriptSegmentRow } from './TranscriptSegmentRow.tsx';

interface TranscriptSegmentsProps extends TranscriptRowActions {
  rows: TranscriptRow[];
  asDocument: boolean;
  activeSegmentId?: string;
  /** Length of the whole recording in milliseconds. Set while only the first lines are loaded. */
  fullLengthMs?: number;
  pinnedIndex?: readonly number[];
  listRef: Ref<ListHandle>;
}

// Use the segment id as the key, so that an open editor stays mounted when lines above it are added or removed.
const keyOfSegment = ({ segment }: TranscriptRow) => segment.segment_id;
const keyOfPiece = ({ segment }: TranscriptRow, index: number) => `${segment.segment_id}:${index}`;

/** The number of rows that are rendered above and below the visible ones, so that fast scrolling shows no gaps. */
const overscan = 16;

/**
 * Up to this number, all rows are rendered, so that the browser's search finds every word. A meeting of two hours has
 * about 1,500 rows.
 */
const maxRenderedRows = 2000;

/**
 * Returns the group of a line. Each group covers two minutes, so that it stays the same when a line is added or
 * removed.
 */
const groupOf = ({ segment }: TranscriptRow) => Math.floor(segment.start_ms / 120_000);

/** Estimates the number of rows of the whole transcript from the rows per minute so far. */
const expectedRows = (rows: TranscriptRow[], length: number): number =>
  (rows.length * length) / Math.max(1, rows.at(-1)!.segment.start_ms);

/** Shows the rows of a transcript, with a colour for each speaker. */
export function TranscriptSegments({
  rows,
  asDocument,
  activeSegmentId,
  fullLengthMs,
  pinnedIndex,
  listRef,
  ...actions
}: TranscriptSegmentsProps) {
  // Only rows with a speaker's name need a colour.
  const people = useMemo(
    () => [...new Set(rows.flatMap(({ label }) => label?.text ?? []))],
    [rows],
  );
  const toneOf = useToneClass(people);
  // Decide this only once, because switching to the other kind of list would scroll back to the top.
  const [isExpectedLong] = useState(
    fullLengthMs === undefined ? undefined : expectedRows(rows, fullLengthMs) > maxRenderedRows,
  );
  const list: ListProps<TranscriptRow> = {
    handleRef: listRef,
    items: rows,
    itemKey: asDocument ? keyOfSegment : keyOfPiece,
    renderItem: (row, index) => (
      <TranscriptSegmentRow
        {...actions}
        row={row}
        index={index}
        toneClass={toneOf(row.toneName)}
        current={row.segment.segment_id === activeSegmentId}
        asDocument={asDocument}
      />
    ),
  };
  return (isExpectedLong ?? rows.length > maxRenderedRows) ? (
    <WindowedList {...list} pinnedIndex={pinnedIndex} overscan={overscan} />
  ) : (
    <GroupedList {...list} groupOf={groupOf} expectedHeight={80} />
  );
}
