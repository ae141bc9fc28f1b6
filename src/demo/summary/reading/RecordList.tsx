/*
 * Filters the records by text and day, groups the matches by day and shows them as a timeline. The
 * filter lives in this component, while the records and the selection come from the parent.
 * Opening, deleting and collapsing are passed up, and a deleted record disappears once the parent
 * supplies a shorter list.
 */
import { useState } from 'react';
import { groupMomentsByDay } from '#features/moments/timeline/groupMomentsByDay.ts';
import type { Moment } from '#models/moments/moment.ts';
import { Button } from '#ui/base/Button.tsx';
import { SearchField } from '#ui/form/SearchField.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { CalendarDaysIcon, PanelLeftCloseIcon } from '#ui/icons/icons.ts';
import { MomentDayTimeline } from '../../dayTimeline/MomentDayTimeline.tsx';
import { filterRecords } from './filterRecords.ts';

/**
 * An empty string in either field sets no limit. The same object serves as the initial state and
 * as the value that clears both fields at once.
 */
const noFilter = { text: '', day: '' };

interface RecordListProps {
  records: readonly Moment[];
  /**
   * Without an id, no record is passed to the timeline as selected.
   */
  selectedId?: number;
  onOpen: (record: Moment) => void;
  onDelete: (record: Moment) => void;
  onCollapse: () => void;
}

/** Shows the records by day, with a search field and a date filter. */
export function RecordList({ records, selectedId, onOpen, onDelete, onCollapse }: RecordListProps) {
  // Text and day share one state object, so each input spreads the old filter and replaces its own
  // field. Without the spread, typing a text would drop the chosen day.
  const [filter, setFilter] = useState(noFilter);
  // This controls only whether the date field is visible. Closing it keeps the chosen day in
  // force.
  const [isPicking, setPicking] = useState(false);
  // The matches are computed on each render and not stored, so they follow both the filter and
  // changes to `records`.
  const found = filterRecords(records, filter);
  const { text, day } = filter;
  // An empty result replaces the timeline with a message and a button that clears text and day
  // together, so a day set in the closed date field can be removed there too.
  return (
    <>
      <header className="flex items-center justify-between">
        <h2 className="font-semibold">时间轴</h2>
        <Button
          variant="ghost"
          size="icon-sm"
          tooltip
          aria-label="收起时间轴列表"
          onClick={onCollapse}
        >
          <PanelLeftCloseIcon size={16} />
        </Button>
      </header>
      <div className="flex items-center gap-1">
        <SearchField
          label="搜索标题和纪要"
          value={text}
          onChange={(event) => setFilter({ ...filter, text: event.target.value })}
        />
        <Button
          variant="ghost"
          size="icon-sm"
          tooltip
          aria-label="按日期筛选"
          aria-expanded={isPicking}
          onClick={() => setPicking(!isPicking)}
        >
          <CalendarDaysIcon size={16} />
        </Button>
      </div>
      {isPicking && (
        <div className="flex items-end gap-2">
          <TextField
            type="date"
            label="记录日期"
            value={day}
            onChange={(event) => setFilter({ ...filter, day: event.target.value })}
          />
          <Button variant="ghost" size="sm" onClick={() => setFilter({ ...filter, day: '' })}>
            清除日期
          </Button>
        </div>
      )}
      {found.length > 0 ? (
        <MomentDayTimeline
          sections={groupMomentsByDay(found)}
          selectedId={selectedId}
          desktop
          aiTitles={{}}
          onOpen={onOpen}
          onDelete={onDelete}
        />
      ) : (
        <div className="grid justify-items-center gap-2 py-8 text-sm text-muted">
          没有匹配的记录
          <Button variant="ghost" size="sm" onClick={() => setFilter(noFilter)}>
            清除筛选
          </Button>
        </div>
      )}
    </>
  );
}
