/*
 * Shows one goal as a list row with its status, deadline and actions. The row changes nothing
 * itself: each action calls back to the parent, which passes the changed goal and the pending flag
 * down again. Completing, pausing and resuming are sent as patches of the status, while editing
 * and rescheduling only ask the parent to open something. Goals without an etag are shown, but
 * can't be changed from here.
 */
import type { ProfileGoal } from '#features/profile/goal.ts';
import type { ProfileGoalStatePatch } from '#features/profile/profileCalls.ts';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { MoreMenu } from '#ui/common/MoreMenu.tsx';
import { CalendarIcon } from '#ui/icons/icons.ts';
import { CompletionIcon } from '#ui/motion/CompletionIcon.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { goalDueState } from './goalDue.ts';
import { GoalDueBadge } from './GoalDueBadge.tsx';

interface GoalRowProps {
  goal: ProfileGoal;
  /** Set while the goal is being changed or deleted. */
  pending: boolean;
  /** False while another goal is being deleted. */
  canDelete: boolean;
  /**
   * The current time in the form that `goalDueState` takes. It comes from the parent, so the row
   * doesn't read the clock itself.
   */
  now: number;
  /**
   * Called with only the fields that change, such as `{ status: 'paused' }`.
   */
  onUpdate: (patch: ProfileGoalStatePatch) => void;
  onReschedule: () => void;
  onEdit: () => void;
  onDelete: () => void;
}

export function GoalRow({
  goal,
  pending,
  canDelete,
  now,
  onUpdate,
  onReschedule,
  onEdit,
  onDelete,
}: GoalRowProps) {
  const { t } = useTranslation();
  // `question` is the element that belongs to `confirm`. It has to stay in the rendered row, or
  // the user can't be asked.
  const [confirm, question] = useConfirm();
  // A missing status counts as active, so the goal gets no status badge and can be paused. The
  // etag decides whether the actions are available: without it the completion button is disabled,
  // and the quick buttons and the menu are left out.
  const { title, description, status = 'active', due_at, etag } = goal;
  // Turns the round button into a switch: it completes an open goal and makes a completed one
  // active again. A paused goal is completed directly, without becoming active first.
  const isDone = status === 'completed';
  const due = goalDueState(goal, now);
  // Only these two states bring up the quick buttons below the goal. The badge is limited to the
  // same two.
  const isUrgent = due === 'overdue' || due === 'soon';
  // Shared by the three quick buttons, so that all of them are blocked while a change is pending.
  const quick = { variant: 'secondary', size: 'sm', disabled: pending } as const;

  // Asks first, with the goal's title in the question, so that the user sees which goal would be
  // deleted. If the answer is no, nothing is called.
  async function remove() {
    const isSure = await confirm({
      title: t('profile.deleteGoalConfirm'),
      description: title,
      confirmLabel: t('common.delete'),
      danger: true,
    });
    if (isSure) onDelete();
  }

  return (
    <li className="flex items-start gap-3 py-3">
      {question}
      <IconButton
        className="vl-reach"
        aria-label={t(isDone ? 'profile.markGoalActive' : 'profile.markGoalComplete')}
        disabled={pending || !etag}
        onClick={() => onUpdate({ status: isDone ? 'active' : 'completed' })}
      >
        <CompletionIcon completed={isDone} pending={pending} />
      </IconButton>
      <div className="grid min-w-0 flex-1 gap-1">
        <p className="flex flex-wrap items-center gap-x-2 text-sm font-medium wrap-anywhere">
          <span className={cn(isDone && 'text-muted line-through')}>{title}</span>
          <GoalDueBadge state={due} />
          {status !== 'active' && (
            <span className="vl-goal-badge" data-status={status}>
              {t(`labels.goalStatus.${status}`)}
            </span>
          )}
        </p>
        {description && (
          <p className="text-sm wrap-anywhere whitespace-pre-line text-muted">{description}</p>
        )}
        {due_at && (
          <p className="flex items-center gap-1.5 text-xs text-muted">
            <CalendarIcon size={13} aria-hidden />
            {t('todos.due', { date: formatShortDateTime(due_at) })}
          </p>
        )}
        {isUrgent && etag && (
          <div className="-me-11 flex flex-wrap gap-2 pt-1 sm:me-0">
            <Button {...quick} onClick={() => onUpdate({ status: 'completed' })}>
              {t('profile.markGoalComplete')}
            </Button>
            <Button {...quick} onClick={onReschedule}>
              {t('profile.goalDeadline.change')}
            </Button>
            <Button {...quick} onClick={() => onUpdate({ status: 'paused' })}>
              {t('profile.pauseGoal')}
            </Button>
          </div>
        )}
      </div>
      {etag && (
        <MoreMenu label={t('profile.moreGoalActions')} className="-mt-1" busy={pending}>
          <DropdownMenu.Item onSelect={onEdit}>{t('common.edit')}</DropdownMenu.Item>
          {!isDone && (
            <DropdownMenu.Item
              onSelect={() => onUpdate({ status: status === 'paused' ? 'active' : 'paused' })}
            >
              {t(status === 'paused' ? 'profile.resumeGoal' : 'profile.pauseGoal')}
            </DropdownMenu.Item>
          )}
          <DropdownMenu.Item danger disabled={!canDelete} onSelect={() => void remove()}>
            {t('common.delete')}
          </DropdownMenu.Item>
        </MoreMenu>
      )}
    </li>
  );
}
