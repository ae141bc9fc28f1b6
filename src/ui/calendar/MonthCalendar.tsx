import { type KeyboardEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { dateText } from '#i18n/dates.ts';
import { currentLocale } from '#i18n/languages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { dayKey, isToday } from './dayKey.ts';
import { MonthHead } from './MonthHead.tsx';
import { monthGrid, weekdayNames } from './monthGrid.ts';

interface MonthCalendarProps {
  /** The `dayKey` of each day that gets a dot. */
  markedDays: ReadonlySet<string>;
  selectedKey?: string | null;
  /** Any date in the month shown. */
  viewMonth: Date;
  onViewMonthChange: (month: Date) => void;
  onSelect: (day: Date) => void;
  onClear?: () => void;
  /** Without a frame of its own. */
  embedded?: boolean;
  clearable?: boolean;
}

/** How many days each arrow key goes on. */
const steps: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

/** One month of days to choose from. */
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
  /** The day that had the focus last. */
  const [reached, setReached] = useState<string>();
  const stopAt = (key?: string | null) => days.find((day) => dayKey(day) === key);
  const tabStop = stopAt(reached) ?? stopAt(selectedKey) ?? days.find(isToday) ?? days[0];

  function goOn(event: KeyboardEvent, day: Date): void {
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    const grid = event.currentTarget.parentElement!;
    const next = new Date(day.getFullYear(), day.getMonth(), day.getDate() + step);
    if (next.getMonth() !== day.getMonth())
      flushSync(() => onViewMonthChange(new Date(next.getFullYear(), next.getMonth(), 1)));
    grid.querySelectorAll('button')[next.getDate() - 1]?.focus();
  }

  return (
    <div className={cn('vl-cal', !embedded && 'vl-cal--framed')}>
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
          return (
            <button
              key={key}
              type="button"
              tabIndex={day === tabStop ? 0 : -1}
              aria-label={dateText(day, ['year', 'weekday'])}
              aria-pressed={selected}
              aria-current={isToday(day) ? 'date' : undefined}
              style={{ gridColumnStart: index === 0 ? firstColumn + 1 : undefined }}
              onFocus={() => setReached(key)}
              onKeyDown={(event) => goOn(event, day)}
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
