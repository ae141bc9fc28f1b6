/*
 * Lays out the timeline's tools in one row and connects them to the filter and the selection,
 * which own all the state. The calendar is mounted only while `calendarOpen` is true. The row's
 * outer element serves as anchor for the popover, as scope for focus and as the inside area for
 * outside presses, so the button and the panel must both stay within it.
 */
import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { MonthCalendar } from '#ui/calendar/MonthCalendar.tsx';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { useOutsidePress } from '#ui/environment/useOutsidePress.ts';
import { SearchField } from '#ui/form/SearchField.tsx';
import { useAnchoredPopover } from '#ui/geometry/useAnchoredPopover.ts';
import { CalendarDaysIcon, ListChecksIcon } from '#ui/icons/icons.ts';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import type { TimelineSelection } from './selection/useTimelineSelection.ts';
import type { TimelineFilter } from './useTimelineFilter.ts';

interface TimelineFilterRowProps {
  filter: TimelineFilter;
  selection: TimelineSelection;
}

/** Renders the search field, the calendar, and the button that starts a selection. */
export function TimelineFilterRow({ filter, selection }: TimelineFilterRowProps) {
  const { t } = useTranslation();
  const { calendarOpen, closeCalendar, toggleCalendar } = filter;
  const { anchorRef, panelRef } = useAnchoredPopover(calendarOpen, 12);
  const calendarButton = useRef<HTMLButtonElement>(null);
  // These handlers are spread on the element around both button and panel. If the button counted
  // as outside, a press on it could close the calendar and the click that follows would open it
  // again.
  const inside = useOutsidePress(calendarOpen, closeCalendar);

  // The selector refers to the `data-select` attribute on the selection button below, so the two
  // must be changed together.
  useFocusAfterEditing(anchorRef, selection.active ? '[data-select]' : undefined);
  // Closing unmounts the panel, and any focus inside it would be lost, so focus returns to the
  // button that opened it.
  useCloseByEscape(calendarOpen, () => {
    closeCalendar();
    calendarButton.current?.focus();
  });

  // The selection button stays enabled during an active selection even if `availableCount` is 0,
  // since it then cancels. `data-active` becomes undefined instead of false, which removes the
  // attribute.
  return (
    <div ref={anchorRef} className="relative flex items-center gap-2" {...inside}>
      <SearchField
        className="min-w-0 flex-1"
        label={t('timeline.searchPlaceholder')}
        value={filter.query}
        onChange={(event) => filter.setQuery(event.target.value)}
      />
      <IconButton
        ref={calendarButton}
        className="vl-timeline-tool vl-reach"
        aria-label={t('timeline.calendar')}
        aria-pressed={calendarOpen}
        aria-expanded={calendarOpen}
        data-active={calendarOpen || filter.selectedDay !== undefined || undefined}
        onClick={toggleCalendar}
      >
        <CalendarDaysIcon size={17} />
      </IconButton>
      <IconButton
        className="vl-timeline-tool vl-reach"
        aria-label={t('timelineSelection.start')}
        aria-pressed={selection.active}
        data-select
        disabled={selection.busy || (!selection.active && selection.availableCount === 0)}
        onClick={ignoreDoubleClick(selection.active ? selection.cancel : selection.start)}
      >
        <ListChecksIcon size={17} />
      </IconButton>
      {calendarOpen && (
        <div ref={panelRef} className="vl-card vl-pop w-min min-w-72 p-3 shadow-lg">
          <MonthCalendar
            embedded
            markedDays={filter.markedDays}
            selectedKey={filter.selectedKey}
            viewMonth={filter.viewMonth}
            onViewMonthChange={filter.setViewMonth}
            onSelect={filter.selectDay}
            onClear={filter.clearDay}
          />
        </div>
      )}
    </div>
  );
}
