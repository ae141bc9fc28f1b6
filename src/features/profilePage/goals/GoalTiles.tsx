import type { ProfileGoal } from '#features/profile/goal.ts';
import { formatShortDateTime } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { goalDueState } from './goalDue.ts';
import { GoalDueBadge } from './GoalDueBadge.tsx';
import { GoalRing } from './GoalRing.tsx';

interface GoalTilesProps {
  goals: readonly ProfileGoal[];
  now: number;
  /** Only the first ones are shown. */
  count?: number;
  /** Opens a goal that may be changed. */
  onSelect?: (goal: ProfileGoal) => void;
}

/** The goals at a glance. */
export function GoalTiles({ goals, now, count = 4, onSelect }: GoalTilesProps) {
  const { t } = useTranslation();

  function statusOf({ status, progress_current, progress_target, progress_unit }: ProfileGoal) {
    if (status === 'completed' || status === 'paused') return t(`labels.goalStatus.${status}`);
    if (!progress_target) return undefined;
    return `${progress_current} / ${progress_target} ${progress_unit ?? ''}`.trim();
  }
  const content = (goal: ProfileGoal) => (
    <>
      <GoalRing goal={goal} />
      <span className="vl-goal-tile__text">
        <span className="vl-goal-tile__title">{goal.title}</span>
        <span className="vl-goal-tile__facts">
          <GoalDueBadge state={goalDueState(goal, now)} />
          {goal.due_at && <span>{t('todos.due', { date: formatShortDateTime(goal.due_at) })}</span>}
          {statusOf(goal) && <span>{statusOf(goal)}</span>}
        </span>
      </span>
    </>
  );
  return (
    <ul className="vl-goal-tiles">
      {goals.slice(0, count).map((goal) => (
        <li key={goal.goal_id}>
          {onSelect && goal.etag ? (
            <button type="button" className="vl-goal-tile" onClick={() => onSelect(goal)}>
              {content(goal)}
            </button>
          ) : (
            <div className="vl-goal-tile">{content(goal)}</div>
          )}
        </li>
      ))}
    </ul>
  );
}
