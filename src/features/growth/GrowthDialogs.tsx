/*
 * Contains the two dialogs of the growth centre, the calendar of check-ins and the history of
 * points. The parent owns the choice through `dialog` and clears it in `onClose`, so nothing here
 * stores which one is open. Both read from the same `home` data.
 */
import { formatMonthDay } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { CheckInCalendarDialog } from './days/CheckInCalendarDialog.tsx';
import { growthTimeZone } from './days/growthDay.ts';
import type { GrowthCentreProps } from './growthCentre.ts';
import type { GrowthHome } from './home.ts';

/** Lists the latest changes of the user's points, each with its reason. */
function XpLedgerList({ home: { recent_ledger, tasks } }: { home: GrowthHome }) {
  // Entries appear in the order in which `home` lists them. The sign is added by hand for zero and
  // above, so 5 shows as "+5 XP", while -5 already has its minus. Dates use the time zone of the
  // growth days, not that of the browser.
  const { t } = useTranslation();
  if (recent_ledger.length === 0) return <EmptyState title={t('growth.activityEmpty')} />;
  // Finds a task's name by its id. Without an id, or if the task is no longer listed, the result
  // is undefined and the row shows a label for the source of the points, or for `other` if that is
  // missing too.
  const nameOf = (id?: string) => tasks.find(({ task }) => task.task_id === id)?.task.name;
  return (
    <ol className="grid">
      {recent_ledger.map(({ entry_id, task_id, source, created_at, xp_delta }) => (
        <li
          key={entry_id}
          className="flex items-center gap-3 border-b border-line py-2.5 text-sm last:border-0"
        >
          <span
            aria-hidden
            className={cn('size-1.5 rounded-full', xp_delta < 0 ? 'bg-danger' : 'bg-accent')}
          />
          <span className="min-w-0 flex-1 wrap-anywhere">
            {nameOf(task_id) ?? t(`growth.ledgerSource.${source ?? 'other'}`)}
          </span>
          {created_at && (
            <time className="text-xs text-faint">
              {formatMonthDay(created_at, { timeZone: growthTimeZone })}
            </time>
          )}
          <span
            data-negative={xp_delta < 0 || undefined}
            className={cn('min-w-16 text-right tabular-nums', xp_delta < 0 && 'text-danger')}
          >
            {xp_delta >= 0 && '+'}
            {xp_delta} XP
          </span>
        </li>
      ))}
    </ol>
  );
}

/**
 * Takes over the properties of the growth centre that the calendar needs. `home` is removed and
 * declared again below, so here it must be a `GrowthHome`.
 */
interface GrowthDialogsProps extends Omit<GrowthCentreProps, 'home' | 'rewardSlot' | 'onClaim'> {
  home: GrowthHome;
  /** The open dialog: "calendar" or "ledger". */
  dialog?: string;
  onClose: () => void;
}

/** Shows the calendar of check-ins or the history of points. */
export function GrowthDialogs({ home, dialog, onClose, ...centre }: GrowthDialogsProps) {
  // Both dialogs are rendered all the time and differ only in `open`. Any other value of `dialog`,
  // or none, leaves both closed. The remaining properties in `centre` go to the calendar alone.
  const { t } = useTranslation();
  return (
    <>
      <CheckInCalendarDialog
        {...centre}
        open={dialog === 'calendar'}
        home={home}
        onClose={onClose}
      />
      <FloatingSheet
        open={dialog === 'ledger'}
        onClose={onClose}
        title={t('rewardExperience.xpHistory')}
      >
        <XpLedgerList home={home} />
      </FloatingSheet>
    </>
  );
}
