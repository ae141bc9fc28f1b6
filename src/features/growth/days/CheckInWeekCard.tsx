/*
 * Shows the seven days from Monday to Sunday with their check marks, next to buttons for checking
 * in and for opening the calendar. The parent holds the state and runs the requests, and this card
 * reports clicks through its callbacks. Marks of past days come from the points history, while
 * today depends on the flag in `home`. At the start of a new day, `onRefresh` is called so that
 * the flag belongs to the right day.
 */
import { daysAfter, mondayOf } from '#i18n/isoDays.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { CalendarDaysIcon, CheckIcon } from '#ui/icons/icons.ts';
import { checkInAction, type GrowthActionToken } from '../growthAction.ts';
import type { GrowthHome } from '../home.ts';
import { checkedInDays } from './checkedInDays.ts';
import { DayMark } from './DayMark.tsx';
import { dayText } from './growthDay.ts';
import { useGrowthToday } from './useGrowthToday.ts';

interface CheckInWeekCardProps {
  home: GrowthHome;
  /**
   * Undefined while nothing is running. Any action disables the check-in button, but only a
   * check-in or a refresh shows it as loading.
   */
  action: GrowthActionToken;
  refreshing: boolean;
  /**
   * Empty if nothing failed. Otherwise the check-in button is disabled.
   */
  error: string;
  onCheckIn: () => void;
  onRefresh: () => unknown;
  onCalendar: () => void;
}

/** Shows the check-ins of this week, and lets the user check in today. */
export function CheckInWeekCard({
  home,
  action,
  refreshing,
  error,
  onCheckIn,
  onRefresh,
  onCalendar,
}: CheckInWeekCardProps) {
  const { t } = useTranslation();
  // Unlike the calendar dialog, the card follows the clock as long as it is mounted.
  const today = useGrowthToday(onRefresh);
  const checkedDays = checkedInDays(home);
  const monday = mondayOf(today);
  // The flag may still describe yesterday while a refresh is running or after it has failed, so
  // today isn't marked in those cases.
  const todayIsChecked = home.checked_in_today && !error && !refreshing;

  // The button reads `home.checked_in_today` directly. During a refresh it therefore keeps saying
  // that the user has checked in, while the mark of today waits for the new state.
  return (
    <div className="grid gap-4">
      <div className="flex flex-wrap items-center gap-1">
        <h3 className="flex-1 text-base font-semibold">{t('growthCenter.checkInTitle')}</h3>
        <IconButton
          aria-label={t('growthCenter.calendar')}
          className="vl-reach grid size-9 place-items-center rounded-md text-muted hover:bg-surface hover:text-ink"
          onClick={onCalendar}
        >
          <CalendarDaysIcon size={18} />
        </IconButton>
        {home.checked_in_today ? (
          <Button size="sm" variant="secondary" disabled>
            <CheckIcon size={14} />
            {t('growthCenter.checkedIn')}
          </Button>
        ) : (
          <Button
            size="sm"
            disabled={action !== undefined || error !== ''}
            loading={action === checkInAction || refreshing}
            onClick={onCheckIn}
          >
            {t('growthCenter.checkIn')}
          </Button>
        )}
      </div>
      <ol className="grid grid-cols-7 gap-1">
        {Array.from({ length: 7 }, (_, index) => daysAfter(monday, index)).map((day) => {
          const isToday = day === today;
          // With today as 2026-03-05, the days from 03-02 to 03-04 are looked up in the history,
          // 03-05 uses the flag, and 03-06 to 03-08 stay unmarked.
          const checked = isToday ? todayIsChecked : day < today && checkedDays.has(day);
          return (
            <li
              key={day}
              aria-current={isToday ? 'date' : undefined}
              className="group/day grid grid-cols-1 content-start justify-items-center gap-1.5 text-xs text-muted"
            >
              <span className="max-w-full truncate">{dayText(day, { weekday: 'short' })}</span>
              <DayMark
                day={day}
                isToday={isToday}
                checkedText={checked ? t('growthCenter.checkedIn') : undefined}
                className="bg-surface"
              />
              {isToday && !checked && (
                // The word for "today" may be wider than its column, so keep it inside the card.
                <span className="min-w-full text-center whitespace-nowrap text-accent group-first/day:justify-self-start group-last/day:justify-self-end">
                  {t('growthCenter.today')}
                </span>
              )}
            </li>
          );
        })}
      </ol>
    </div>
  );
}
