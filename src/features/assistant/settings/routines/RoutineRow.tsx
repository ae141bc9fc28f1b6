/*
 * Shows one routine with its status, trigger, times, switch and menu, and below them its run
 * history if that is open. The row changes nothing itself: each action goes to the parent through
 * a callback. Two sources lock its controls: `busyId` from the parent, for actions started in the
 * list, and `savingIds` in the store, for a routine that is being saved. `RoutineTimes` and
 * `RoutineMenu` get the results that the row has derived from these.
 */
import { Link } from 'react-router';
import { formatDateTime } from '#i18n/dates.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Switch } from '#ui/base/Switch.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { MoreMenu } from '#ui/common/MoreMenu.tsx';
import { useAssistantStore } from '../assistantStore.ts';
import { describeRoutineTrigger } from '../describeRoutineTrigger.ts';
import type { Routine } from '../records.ts';
import { RoutineRunHistory } from './RoutineRunHistory.tsx';
import type { RoutineRuns } from './useRoutineRuns.ts';

interface RoutineRowProps {
  routine: Routine;
  /** The routine that is being enabled, disabled, started or deleted. Until then, no other one can be changed. */
  busyId?: string;
  /**
   * Affects only the menu item that starts the routine. The other actions stay available.
   */
  canRun: boolean;
  /** The earlier runs. Undefined unless the user has opened the history. */
  runs?: RoutineRuns;
  onToggle: (enabled: boolean) => void;
  onRun: () => void;
  onShowRuns: () => void;
  onEdit: () => void;
  onDelete: () => void;
}

export function RoutineRow({ routine, busyId, runs, onToggle, ...actions }: RoutineRowProps) {
  const { t } = useTranslation();
  const { routine_id: id, name, enabled, last_status, drafted_by_assistant } = routine;
  // A drafted routine stops being shown as a draft when it is enabled, and its last status can
  // then appear. If it is disabled while `drafted_by_assistant` is still set, it counts as a draft
  // again.
  const isDraft = drafted_by_assistant && !enabled;
  // The selector yields a boolean, so saving another routine doesn't change its result for this
  // row.
  const isFormSaving = useAssistantStore(({ savingIds }) => savingIds.includes(id));
  // The spinner appears only in the affected row, but the switch is locked in all of them. If
  // `busyId` belongs to the first routine, the second one shows a disabled switch and no spinner.
  return (
    <li className="px-4 py-3">
      <div className="flex items-center gap-3">
        <div className="min-w-0 flex-1">
          <div className="flex items-center gap-2">
            <span className="truncate font-medium">{name}</span>
            {isDraft ? (
              <Badge tone="accent">{t('assistant.settings.routines.drafted')}</Badge>
            ) : (
              last_status && (
                <Badge tone={last_status === 'failed' ? 'danger' : 'neutral'}>
                  {t(`assistant.settings.routines.status.${last_status}`)}
                </Badge>
              )
            )}
          </div>
          <p className="wrap-anywhere">
            {describeRoutineTrigger(routine.trigger, t, deviceTimeZone())}
          </p>
          <p className="text-xs text-muted">
            <RoutineTimes routine={routine} isDraft={isDraft} />
          </p>
        </div>
        {(busyId === id || isFormSaving) && <Spinner size={16} />}
        <Switch
          aria-label={t('assistant.settings.routines.enableLabel', { name })}
          checked={enabled}
          disabled={busyId !== undefined || isFormSaving}
          onChange={onToggle}
        />
        <RoutineMenu routine={routine} busyId={busyId} isFormSaving={isFormSaving} {...actions} />
      </div>
      {runs && <RoutineRunHistory runs={runs} threadId={routine.session_id} />}
    </li>
  );
}

/**
 * A draft shows only a hint, even if it has times.
 */
function RoutineTimes({ routine, isDraft }: { routine: Routine; isDraft: boolean }) {
  const { t } = useTranslation();
  const { enabled, next_run_at, last_run_at } = routine;
  if (isDraft) return t('assistant.settings.routines.draftedHint');
  // The next run is left out for a disabled routine, even if the service has sent a time for it.
  const next =
    enabled &&
    next_run_at &&
    t('assistant.settings.routines.nextRun', { time: formatDateTime(next_run_at) });
  const last = last_run_at
    ? t('assistant.settings.routines.lastRun', { time: formatDateTime(last_run_at) })
    : t('assistant.settings.routines.neverRun');
  // An enabled routine that has a next time but hasn't run yet shows both parts, the second being
  // `neverRun`. Without a next time, only the second part remains, with no separator.
  return [next, last].filter(Boolean).join(' · ');
}

/**
 * Takes over the row's props except the two that the row uses itself, so the row can pass its
 * remaining callbacks on as `actions`.
 */
interface RoutineMenuProps extends Omit<RoutineRowProps, 'runs' | 'onToggle'> {
  isFormSaving: boolean;
}

function RoutineMenu({
  routine: { routine_id: id, session_id },
  busyId,
  isFormSaving,
  canRun,
  onRun,
  onShowRuns,
  onEdit,
  onDelete,
}: RoutineMenuProps) {
  const { t } = useTranslation();
  // Running and deleting wait for any busy routine. Editing waits only while this routine's form
  // is being saved, so it stays possible while another routine is busy. The whole menu is disabled
  // only if this routine is the busy one.
  const isLocked = busyId !== undefined || isFormSaving;
  return (
    <MoreMenu label={t('assistant.settings.routines.more')} disabled={busyId === id}>
      <DropdownMenu.Item disabled={isLocked || !canRun} onSelect={onRun}>
        {t('assistant.settings.routines.runNow')}
      </DropdownMenu.Item>
      {session_id && (
        <DropdownMenu.Item asChild>
          <Link to={appRoutes.chatThread(session_id)}>
            {t('assistant.settings.routines.viewResult')}
          </Link>
        </DropdownMenu.Item>
      )}
      <DropdownMenu.Item onSelect={onShowRuns}>
        {t('assistant.settings.routines.showRuns')}
      </DropdownMenu.Item>
      <DropdownMenu.Item disabled={isFormSaving} onSelect={onEdit}>
        {t('assistant.settings.routines.edit')}
      </DropdownMenu.Item>
      <DropdownMenu.Item danger disabled={isLocked} onSelect={onDelete}>
        {t('assistant.settings.routines.delete')}
      </DropdownMenu.Item>
    </MoreMenu>
  );
}
