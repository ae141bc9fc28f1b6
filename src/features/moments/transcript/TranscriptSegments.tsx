import { type Ref, useCallback, useMemo, useState } from 'react';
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
  /** In milliseconds, while only the first lines are there. */
  lengthToCome?: number;
  pinnedIndex?: number;
  listRef: Ref<ListHandle>;
}

// An open editor stays where it is when lines come or go above it.
const keyOfSegment = ({ segment }: TranscriptRow) => segment.segment_id;
const keyOfPiece = ({ segment }: TranscriptRow, index: number) => `${segment.segment_id}:${index}`;

/** Enough for a fast scroll; with more, every frame has more to look through. */
const overscan = 16;

/**
 * A meeting of two hours has some 1,500. They are drawn whole, so that the browser itself finds, copies and reads aloud
 * every word.
 */
const mostWhole = 2000;

/** Some thirty lines, also after some of them have come or gone. */
const groupOf = ({ segment }: TranscriptRow) => Math.floor(segment.start_ms / 120_000);

/** As many as there will be, if the others talk like the first. */
const expectedRows = (rows: TranscriptRow[], length: number): number =>
  (rows.length * length) / Math.max(1, rows.at(-1)!.segment.start_ms);

/** The rows of a transcript, with a tone for everybody who speaks. */
export function TranscriptSegments({
  rows,
  asDocument,
  activeSegmentId,
  lengthToCome,
  pinnedIndex,
  listRef,
  ...actions
}: TranscriptSegmentsProps) {
  // Where nobody is named there is nothing to tell apart, in what may be thousands of rows.
  const people = useMemo(
    () => [...new Set(rows.flatMap(({ label }) => label?.text ?? []))],
    [rows],
  );
  const toneOf = useToneClass(people);
  const countLines = useCallback(
    (speakerId: string): number =>
      new Set(
        rows.flatMap(({ segment }) => (segment.speaker_id === speakerId ? segment.segment_id : [])),
      ).size,
    [rows],
  );
  // Another kind of list would begin at its top, whatever was read in the first one.
  const [isExpectedLong] = useState(
    lengthToCome === undefined ? undefined : expectedRows(rows, lengthToCome) > mostWhole,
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
        countLines={countLines}
      />
    ),
  };
  return (isExpectedLong ?? rows.length > mostWhole) ? (
    <WindowedList {...list} pinnedIndex={pinnedIndex} overscan={overscan} />
  ) : (
    <GroupedList {...list} groupOf={groupOf} expectedHeight={80} />
  );
}
