/*
 * Shows a calendar of four weeks in a sheet, with a button for today's check-in. The parent owns
 * the data and the requests: it passes `home`, the running action and any error, and the dialog
 * only reports what the user wants through the callbacks. Past days are marked from the points
 * history, but today is marked from the service's own flag. When a new day begins while the sheet
 * is open, `onRefresh` is called to replace the outdated state.
 */
import { daysAfter, mondayOf } from '#i18n/isoDays.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CheckIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { checkInAction, type GrowthActionToken } from '../growthAction.ts';
import type { GrowthHome } from '../home.ts';
import { checkedInDays } from './checkedInDays.ts';
import { DayMark } from './DayMark.tsx';
import { dayText } from './growthDay.ts';
import { useGrowthToday } from './useGrowthToday.ts';

interface CheckInCalendarDialogProps {
  open?: boolean;
  home: GrowthHome;
  /**
   * Undefined while no action is running. Any other value blocks the button.
   */
  action: GrowthActionToken;
  refreshing: boolean;
  /**
   * Empty if nothing failed.
   */
  error: string;
  onCheckIn: () => void;
  onRefresh: () => unknown;
  /** Repeats the failed request. By default, `onRefresh` is called. */
  onRetry?: () => unknown;
  onClose: () => void;
}

/**
 * Offsets from Monday, so 0 is Monday and 6 is Sunday in both the head and the body of the table.
 */
const columns = [0, 1, 2, 3, 4, 5, 6];
/** Any Monday will do, because only the names of the weekdays are taken from this date. */
const anyMonday = '2024-01-08';

/** Shows this week and the next three, and marks the days on which the user has checked in. */
export function CheckInCalendarDialog({
  open = true,
  home,
  action,
  refreshing,
  error,
  onCheckIn,
  onRefresh,
  onRetry = onRefresh,
  onClose,
}: CheckInCalendarDialogProps) {
  const { t } = useTranslation();
  // While the sheet is closed, `open` switches off both the clock and the call of `onRefresh`.
  const today = useGrowthToday(onRefresh, open);
  const checkedDays = checkedInDays(home);
  const monday = mondayOf(today);
  // After an error or during a refresh, `home` may be out of date, for example from before
  // midnight. Today then stays unmarked until the state is confirmed.
  const todayIsChecked = home.checked_in_today && !error && !refreshing;
  // Days are texts such as "2026-03-05", whose alphabetical order is also their order in time, so
  // `<` compares them correctly. Later days are never marked.
  const isChecked = (day: string) =>
    day === today ? todayIsChecked : day < today && checkedDays.has(day);
  const title = t('rewardExperience.checkInCalendar');

  // The button is loading only for a check-in or a refresh, but it is disabled during any action.
  // It is also disabled after an error, so the user has to retry from the notice first.
  return (
    <FloatingSheet open={open} onClose={onClose} title={title} width={400}>
      <div className="grid gap-4">
        <p className="text-muted">
          {t('growth.streak')} {t('growth.days', { count: home.streak_days })}
        </p>
        <table aria-label={title} className="w-full table-fixed text-center tabular-nums">
          <thead className="text-xs text-faint">
            <tr>
              {columns.map((column) => {
                const day = daysAfter(anyMonday, column);
                return (
                  <th
                    key={column}
                    scope="col"
                    aria-label={dayText(day, { weekday: 'long' })}
                    className="pb-2 font-normal"
                  >
                    {dayText(day, { weekday: 'narrow' })}
                  </th>
                );
              })}
            </tr>
          </thead>
          <tbody>
            {[0, 1, 2, 3].map((week) => (
              <tr key={week}>
                {columns.map((column) => {
                  // If today is Thursday, 2026-03-05, the table starts on Monday, 2026-03-02. Its
                  // last cell has week 3 and column 6, which is 27 days later: 2026-03-29.
                  const day = daysAfter(monday, week * 7 + column);
                  const checked = isChecked(day);
                  return (
                    <td
                      key={day}
                      aria-current={day === today ? 'date' : undefined}
                      data-past={day < today || undefined}
                      data-checked={checked || undefined}
                      className="py-1"
                    >
                      <DayMark
                        day={day}
                        isToday={day === today}
                        checkedText={checked ? t('rewardExperience.calendarChecked') : undefined}
                        className={day < today ? 'text-faint' : undefined}
                      />
                    </td>
                  );
                })}
              </tr>
            ))}
          </tbody>
        </table>
        {error && <ErrorNotice message={error} onRetry={onRetry} />}
        <Button
          loading={action === checkInAction || refreshing}
          disabled={action !== undefined || todayIsChecked || error !== ''}
          onClick={onCheckIn}
        >
          {todayIsChecked && <CheckIcon size={16} />}
          {t(todayIsChecked ? 'growth.checkedIn' : 'growth.checkIn')}
        </Button>
      </div>
    </FloatingSheet>
  );
}
