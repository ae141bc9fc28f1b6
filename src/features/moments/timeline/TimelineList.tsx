/*
 * Draws the timeline as chunks of days in a windowed list, which needs a height for each chunk
 * before it is rendered. `dayChunks` splits the days, `section` renders a chunk and `row` a moment
 * in it. The callbacks reach the rows through one shared ref, and key presses from the rows bubble
 * to a single handler around the list.
 */
import { useLayoutEffect, useMemo, useRef } from 'react';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';
import { type DayChunk, dayChunks } from './dayChunks.ts';
import type { MomentDay } from './groupMomentsByDay.ts';
import { TimelineRow, type TimelineRowActions } from './row/TimelineRow.tsx';
import { timelineTitle } from './row/timelineTitle.ts';
import { rowSelection } from './selection/rowSelection.ts';
import type { TimelineSelection } from './selection/useTimelineSelection.ts';
import { useDayTitle } from './useDayTitle.ts';
import './timeline.css';

export interface TimelineListProps {
  sections: MomentDay[];
  selectedId?: number;
  /** Whether the selected moment is shown beside the list. */
  desktop: boolean;
  aiTitles: Record<number, string>;
  onOpen: (moment: Moment) => void;
  onDelete: (moment: Moment) => void;
  /**
   * Without it, `toggle` stays undefined in the actions of the rows.
   */
  selection?: TimelineSelection;
}

/** Height of a day's heading in pixels. */
const headingHeight = 36;

/** Heights of a row in pixels, for a mouse and for a touch screen. They must match the stylesheet. */
const rowHeight = 36;
const fingerRowHeight = 44;

const keyOf = ({ key }: DayChunk): string => key;

/** Renders the moments of the timeline by day. Only the visible part of the list is in the page. */
export function TimelineList({
  sections,
  selectedId,
  desktop,
  aiTitles,
  onOpen,
  onDelete,
  selection,
}: TimelineListProps) {
  const dayTitle = useDayTitle();
  const chunks = useMemo(() => dayChunks(sections), [sections]);
  // The chunk with the selected moment is pinned in the windowed list. The index is -1 if nothing
  // is selected or the moment isn't in the list.
  const selectedChunk = chunks.findIndex(({ moments }) =>
    moments.some(({ id }) => id === selectedId),
  );

  const rowPixels = useMediaQuery('(pointer: coarse)') ? fingerRowHeight : rowHeight;
  // With a mouse, the first chunk of a day with 5 moments is 36 + 5 × 36 = 216 pixels high, and a
  // later chunk with 5 is 180 because it has no heading. On a touch screen the first one is 36 + 5
  // × 44 = 256.
  const heightOf = ({ isFirst, moments }: DayChunk): number =>
    (isFirst ? headingHeight : 0) + moments.length * rowPixels;

  // The ref object stays the same across renders, so new callbacks don't change the props of the
  // rows.
  const actions = useRef<TimelineRowActions>({ onOpen, onDelete });
  // Has no dependency list, so it runs after every render and before the browser paints; handlers
  // that read `actions.current` then get the latest callbacks.
  useLayoutEffect(() => {
    actions.current = { onOpen, onDelete, toggle: selection?.toggle };
  });

  function row(moment: Moment) {
    // An undefined `choice` means that the row isn't being chosen from, so it has no checked
    // state.
    const { deletable, selection: choice } = rowSelection(selection, moment.id);
    return (
      <TimelineRow
        key={moment.id}
        moment={moment}
        title={timelineTitle(moment, aiTitles)}
        selected={desktop && moment.id === selectedId}
        deletable={deletable}
        choosing={choice !== undefined}
        checked={choice?.checked}
        disabled={choice?.disabled}
        protected={choice?.protected}
        actions={actions}
      />
    );
  }

  // Each chunk's list carries the day as its label, because a later chunk of the same day has no
  // heading to name it.
  function section({ day: { date }, moments, isFirst }: DayChunk) {
    const title = dayTitle(date);
    return (
      <>
        {isFirst && (
          <h2 className="vl-timeline-day" style={{ height: headingHeight }}>
            <time dateTime={isoDayKey(date)}>{title}</time>
          </h2>
        )}
        <ol aria-label={title}>{moments.map(row)}</ol>
      </>
    );
  }

  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- the keys come from its rows
    <div onKeyDown={(event) => handleListKeyNav(event)}>
      <WindowedList
        items={chunks}
        itemKey={keyOf}
        renderItem={section}
        pinnedIndex={selectedChunk}
        expectedHeight={heightOf}
        overscan={2}
      />
    </div>
  );
}
