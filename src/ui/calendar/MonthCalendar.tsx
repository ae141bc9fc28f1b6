/*
 * Renders the days of `viewMonth` as buttons in a grid, below a head that changes the month. The
 * displayed month and the selected day come from props, and the listeners report what the user
 * asks for, so the parent must pass new props before the calendar shows a change. Days are matched
 * by their `dayKey` strings, because two `Date` objects for the same day are not equal.
 */
import { dateText } from '#i18n/dates.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { dayKey, isToday } from './dayKey.ts';
import { monthGrid, weekdayNames } from './monthGrid.ts';
import { MonthHead } from './MonthHead.tsx';
import { useDayKeys } from './useDayKeys.ts';

interface MonthCalendarProps {
  /** The `dayKey` of each day that is marked with a dot. */
  markedDays: ReadonlySet<string>;
  /**
   * The `dayKey` of the chosen day, with months counted from zero: `2026-0-7` is January 7.
   * Without a key, no day is selected and the clear button is absent.
   */
  selectedKey?: string | null;
  /** Any date in the displayed month. */
  viewMonth: Date;
  onViewMonthChange: (month: Date) => void;
  onSelect: (day: Date) => void;
  /**
   * Called by the clear button, and by a click on the day that is already selected. Both need
   * `clearable`.
   */
  onClear?: () => void;
  /** Removes the border and background, for a calendar inside a popover. */
  embedded?: boolean;
  /**
   * If false, a click on the selected day calls `onSelect` again, which lets a popover close on
   * it.
   */
  clearable?: boolean;
}

/** A calendar of one month, in which the user chooses a day. */
export function MonthCalendar({
  markedDays,
  selectedKey,
  viewMonth,
  onViewMonthChange,
  onSelect,
  onClear,
  embedded = false,
  clearable = true,
}: MonthCalendarProps) {
  const { t } = useTranslation();
  const locale = currentLocale();
  const { days, firstColumn } = monthGrid(viewMonth, locale);
  // Undefined if no displayed day has the selected key, for example after the user moves to
  // another month.
  const chosen = days.find((day) => dayKey(day) === selectedKey);
  // Keyboard moves get the same month listener as the head, since an arrow key can lead out of the
  // displayed month.
  const keysOf = useDayKeys({ days, chosen, onMonthChange: onViewMonthChange });

  return (
    <div className={cn('vl-cal', !embedded && 'rounded-lg border border-line bg-panel p-3')}>
      <MonthHead month={viewMonth} onMonthChange={onViewMonthChange}>
        {clearable && selectedKey && (
          <Button variant="link" size="sm" onClick={onClear}>
            {t('timeline.clearDate')}
          </Button>
        )}
      </MonthHead>
      <div className="vl-cal-grid vl-cal-weekdays" aria-hidden>
        {weekdayNames(locale).map((name, column) => (
          <span key={column}>{name}</span>
        ))}
      </div>
      <div className="vl-cal-grid">
        {days.map((day, index) => {
          const key = dayKey(day);
          const selected = key === selectedKey;
          const marked = markedDays.has(key);
          // Only the first day gets an explicit column, and the others flow after it.
          // `firstColumn` counts from zero but CSS grid lines count from one, so a 3 becomes
          // column 4.
          return (
            <button
              key={key}
              type="button"
              {...keysOf(day)}
              aria-label={dateText(day, ['year', 'weekday'])}
              aria-pressed={selected}
              aria-current={isToday(day) ? 'date' : undefined}
              style={{ gridColumnStart: index === 0 ? firstColumn + 1 : undefined }}
              onClick={() => (selected && clearable ? onClear?.() : onSelect(day))}
            >
              <span
                className={cn(
                  'vl-cal-day',
                  selected && 'is-selected',
                  isToday(day) && 'is-today',
                  marked && 'is-marked',
                )}
              >
                {day.getDate()}
              </span>
              <span className={cn('vl-cal-dot', marked && 'is-on')} />
            </button>
          );
        })}
      </div>
    </div>
  );
}
