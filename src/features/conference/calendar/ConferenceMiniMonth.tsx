/*
 * Draws a month as a fixed grid of day buttons that starts on a Monday. Days are compared by their
 * `isoDayKey`, so the time of day in a `Date` doesn't matter. The component keeps no month or
 * chosen day of its own: it reports changes through its callbacks, and the parent passes the new
 * values back.
 */
import { dateText } from '#i18n/dates.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { currentLocale } from '#i18n/languages.ts';
import { cn } from '#ui/base/cn.ts';
import { MonthHead } from '#ui/calendar/MonthHead.tsx';
import { useDayKeys } from '#ui/calendar/useDayKeys.ts';
import { daysLater, mondayOf } from './calendarDates.ts';

interface ConferenceMiniMonthProps {
  /** Any date in the month that is shown. */
  month: Date;
  onMonthChange: (month: Date) => void;
  /** The chosen day, as an `isoDayKey`. */
  activeDay: string;
  conferenceDays: ReadonlySet<string>;
  onSelect: (day: string) => void;
}

/**
 * Enough for each month: up to 6 days before the first plus 31 days make 37 cells, more than five
 * rows hold. The fixed number also keeps the grid equally tall on each page.
 */
const weeks = 6;

/** Shows six weeks as a small calendar, in which the user chooses a day. */
export function ConferenceMiniMonth({
  month,
  onMonthChange,
  activeDay,
  conferenceDays,
  onSelect,
}: ConferenceMiniMonthProps) {
  const firstDay = new Date(month.getFullYear(), month.getMonth(), 1);
  // For May 2025, which starts on a Thursday, the grid runs from Monday, April 28, to Sunday, June
  // 8.
  const monday = mondayOf(firstDay);
  const days = Array.from({ length: 7 * weeks }, (_, index) => daysLater(monday, index));
  // Stays `undefined` if the chosen day is outside these weeks, as after turning several pages.
  const chosen = days.find((day) => isoDayKey(day) === activeDay);
  const keysOf = useDayKeys({ days, chosen, onMonthChange });
  return (
    <div className="vl-cal">
      <MonthHead month={month} onMonthChange={onMonthChange} />
      <div className="vl-cal-grid vl-cal-weekdays" aria-hidden>
        {days.slice(0, 7).map((day) => (
          <span key={day.getDay()}>
            {day.toLocaleDateString(currentLocale(), { weekday: 'narrow' })}
          </span>
        ))}
      </div>
      <div className="vl-cal-grid">
        {days.map((day) => {
          const key = isoDayKey(day);
          const isActive = key === activeDay;
          // Only adds a mark. Days without sessions can be chosen, too.
          const isMarked = conferenceDays.has(key);
          return (
            <button
              key={key}
              type="button"
              {...keysOf(day)}
              aria-label={dateText(day, ['year', 'weekday'])}
              aria-current={isActive ? 'date' : undefined}
              className={cn(day.getMonth() !== month.getMonth() && 'opacity-45')}
              onClick={() => onSelect(key)}
            >
              <span
                className={cn('vl-cal-day', isActive && 'is-selected', isMarked && 'is-marked')}
              >
                {day.getDate()}
              </span>
              <span className={cn('vl-cal-dot', isMarked && 'is-on')} />
            </button>
          );
        })}
      </div>
    </div>
  );
}
