/*
 * Shows reminders that are due, and an error when loading them has failed. Both read the same
 * reminder store, and both floating notices stay away from the appointments page, which places
 * `DueReminders` itself. One reminder is visible at a time: the pager selects it by key, and the
 * button confirms it through the store.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useIsRead } from '#ui/environment/useIsRead.ts';
import { BellIcon, ChevronLeftIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import type { ScheduleReminder } from '../schedule.ts';
import { scheduleReminderKey } from './reminderKey.ts';
import { useScheduleReminderStore } from './reminderStore.ts';

/** Shows the due reminders on every page except that of the appointments, which shows them by itself. */
export const ScheduleReminderNotice = () =>
  useCurrentPath() === appRoutes.schedules ? null : <DueReminders className="shadow-lg" />;

/** Shows the due reminders one at a time, until the user has confirmed them. */
export function DueReminders({ className }: { className?: string }) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { due, acknowledging, acknowledge } = useScheduleReminderStore();
  // Holds a key instead of an index, so that the same reminder stays visible when others are added
  // or removed before it.
  const [selected, select] = useState<string>();
  const keys = due.map(scheduleReminderKey);
  // If the selected reminder has left the list, or none is selected, `indexOf` returns -1 and the
  // first one is shown. With a, b and c due and b selected, the index is 1. Once b is gone, it is
  // 0.
  const index = Math.max(0, keys.indexOf(selected ?? ''));
  const shown = due[index];
  // Another reminder may appear just when the user clicks. So the button works only after the reminder has been visible
  // for a short time.
  const isRead = useIsRead(keys[index]);
  // This return must stay below the hooks, because React needs them to run in the same order on
  // every render.
  if (!shown) return null;

  // Handles its own failure, because the click handler doesn't wait for the promise. Without the
  // catch, the rejection would go unhandled.
  async function confirm(reminder: ScheduleReminder): Promise<void> {
    try {
      await acknowledge(reminder);
    } catch {
      showToast(t('common.saveFailed'), 'error');
    }
  }
  // The button uses `aria-disabled`, which keeps it focusable but doesn't block clicks, so its
  // handler checks `isRead` as well. The spinner depends on the key, so paging to another reminder
  // doesn't show it there.
  return (
    <output
      aria-live="polite"
      className={cn('vl-card flex flex-wrap items-center gap-3 py-3 pr-3 pl-4 text-sm', className)}
    >
      <BellIcon size={18} aria-hidden className="shrink-0 text-accent" />
      <div className="min-w-0 flex-1 basis-[11rem]">
        <p className="text-xs text-muted">{`${t('schedule.due')} · ${due.length}`}</p>
        <Link
          to={appRoutes.schedules}
          className="line-clamp-2 font-medium wrap-anywhere hover:underline"
        >
          {shown.title}
        </Link>
        <time dateTime={shown.start_at} className="text-muted">
          {formatDateTime(shown.start_at)}
        </time>
      </div>
      <div className="ml-auto flex items-center gap-3">
        {due.length > 1 && (
          <ReminderPager index={index} count={due.length} onTurn={(next) => select(keys[next])} />
        )}
        <Button
          size="sm"
          loading={acknowledging.includes(keys[index]!)}
          aria-disabled={!isRead || undefined}
          onClick={() => isRead && void confirm(shown)}
        >
          {t('schedule.acknowledge')}
        </Button>
      </div>
    </output>
  );
}

/**
 * `index` counts from zero. `onTurn` receives the new index, not a direction.
 */
interface ReminderPagerProps {
  index: number;
  count: number;
  onTurn: (index: number) => void;
}

/**
 * Turns one step at a time and doesn't wrap around: the buttons are disabled at both ends, so the
 * new index stays between 0 and `count - 1`. The text counts from one, so index 1 of 3 is shown as
 * "2 / 3".
 */
function ReminderPager({ index, count, onTurn }: ReminderPagerProps) {
  const { t } = useTranslation();
  const button = 'vl-reach size-7 rounded-md text-muted hover:text-ink disabled:opacity-40';
  return (
    <div className="flex items-center text-xs text-muted tabular-nums">
      <IconButton
        className={button}
        aria-label={t('schedule.previousReminder')}
        disabled={index === 0}
        onClick={() => onTurn(index - 1)}
      >
        <ChevronLeftIcon size={16} />
      </IconButton>
      {`${index + 1} / ${count}`}
      <IconButton
        className={button}
        aria-label={t('schedule.nextReminder')}
        disabled={index === count - 1}
        onClick={() => onTurn(index + 1)}
      >
        <ChevronRightIcon size={16} />
      </IconButton>
    </div>
  );
}

/**
 * Shows an error if the reminders can't be loaded. Hidden while the device is offline, and on the page of the
 * appointments, which shows its own error.
 */
export function ReminderFailureNotice() {
  const { t } = useTranslation();
  const { syncFailed, refresh } = useScheduleReminderStore();
  const isOnSchedules = useCurrentPath() === appRoutes.schedules;
  const isOnline = useOnlineState();
  // A failure that happened offline isn't lost. If `syncFailed` is still set when the device is
  // online again, the notice appears then.
  if (!syncFailed || isOnSchedules || !isOnline) return null;
  return (
    <ErrorNotice
      className="vl-card px-4 py-3 shadow-lg"
      message={t('schedule.reminderLoadFailed')}
      onRetry={refresh}
    />
  );
}
