import { currentLocale } from '#texts/languages.ts';
import { isoDayKey } from '#texts/isoDayKey.ts';
import { useTranslation } from '#texts/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ChevronLeftIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import { daysLater, mondayOf, monthTitle } from './calendarDates.ts';

interface ConferenceMiniMonthProps {
  /** Any date in it. */
  month: Date;
  onMonthChange: (month: Date) => void;
  /** An `isoDayKey`, as are the days with sessions. */
  activeDay: string;
  conferenceDays: ReadonlySet<string>;
  onSelect: (day: string) => void;
}

const weeks = 6;

/** Six weeks of days, to go to one of them. */
export function ConferenceMiniMonth({
  month,
  onMonthChange,
  activeDay,
  conferenceDays,
  onSelect,
}: ConferenceMiniMonthProps) {
  const { t } = useTranslation();
  const firstDay = new Date(month.getFullYear(), month.getMonth(), 1);
  const monday = mondayOf(firstDay);
  const days = Array.from({ length: 7 * weeks }, (_, index) => daysLater(monday, index));
  const turn = (months: number) =>
    onMonthChange(new Date(month.getFullYear(), month.getMonth() + months, 1));
  return (
    <div className="vl-cal">
      <div className="vl-cal-head">
        <span className="vl-cal-month" aria-live="polite">
          {monthTitle(month)}
        </span>
        <IconButton
          className="vl-cal-turn vl-reach"
          aria-label={t('timeline.prevMonth')}
          onClick={() => turn(-1)}
        >
          <ChevronLeftIcon size={16} />
        </IconButton>
        <IconButton
          className="vl-cal-turn vl-reach"
          aria-label={t('timeline.nextMonth')}
          onClick={() => turn(1)}
        >
          <ChevronRightIcon size={16} />
        </IconButton>
      </div>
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
          const isMarked = conferenceDays.has(key);
          return (
            <button
              key={key}
              type="button"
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
