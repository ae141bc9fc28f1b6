/*
 * Shows the first few goals as compact tiles, each with a ring, a title and a line of facts. The
 * ring and the facts are both derived from the goal on every render, and nothing is stored here. A
 * tile is a button only if the parent handles the selection and the goal has an etag. Otherwise
 * the same content is shown in a plain box.
 */
import type { ProfileGoal } from '#features/profile/goal.ts';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { CheckIcon, PauseIcon } from '#ui/icons/icons.ts';
import { goalDueState } from './goalDue.ts';
import { GoalDueBadge } from './GoalDueBadge.tsx';
import { goalProgress } from './goalProgress.ts';
import './goals.css';

/**
 * In a box of 34 units with its centre at 17, this leaves 3 units on each side for the width of
 * the line.
 */
const radius = 14;
/**
 * Scales the dash of the arc. The gap after the dash is a full turn long, so the dash never
 * appears twice.
 */
const circumference = 2 * Math.PI * radius;

/** Whether the goal is reached in a single step, so that there is no progress to show. */
const isStepless = ({ kind }: ProfileGoal) => kind === 'one_time' || kind === 'unspecified';

/**
 * The number is a rounded percentage: a progress of 0.375 gives 38. A stepless goal that is
 * neither completed nor paused leaves the centre empty.
 */
function RingCenter({ goal }: { goal: ProfileGoal }) {
  const { status } = goal;
  if (status === 'completed') return <CheckIcon size={16} strokeWidth={2.6} />;
  if (status === 'paused') return <PauseIcon size={14} />;
  return isStepless(goal) ? null : Math.round(goalProgress(goal) * 100);
}

/** Shows the progress or the status of a goal as a ring. */
function GoalRing({ goal }: { goal: ProfileGoal }) {
  const { status = 'active' } = goal;
  // A progress of 0 leaves out the arc element, so that round line ends can't show up as a dot.
  const drawn = isStepless(goal) && status !== 'completed' ? 0 : goalProgress(goal);
  return (
    <span className="vl-goal-ring" data-status={status} aria-hidden>
      <svg viewBox="0 0 34 34">
        <circle cx={17} cy={17} r={radius} />
        {drawn > 0 && (
          <circle
            className="vl-goal-ring__arc"
            cx={17}
            cy={17}
            r={radius}
            strokeDasharray={`${circumference * drawn} ${circumference}`}
            transform="rotate(-90 17 17)"
          />
        )}
      </svg>
      <RingCenter goal={goal} />
    </span>
  );
}

interface GoalTilesProps {
  goals: readonly ProfileGoal[];
  now: number;
  /**
   * The largest number of tiles, 4 by default. Goals after that are left out in the given order,
   * without any sorting here.
   */
  count?: number;
  /** Ids of goals that can't be edited now, because they are being changed. */
  busyIds?: readonly string[];
  /** Called with a goal that the user wants to edit. */
  onSelect?: (goal: ProfileGoal) => void;
}

/**
 * A busy tile is marked with `aria-disabled` instead of `disabled`, so it keeps the keyboard
 * focus. Its click handler therefore has to check the ids itself before it calls `onSelect`.
 */
export function GoalTiles({ goals, now, count = 4, busyIds = [], onSelect }: GoalTilesProps) {
  const { t } = useTranslation();

  // Returns undefined if there is nothing to say, and the tile then leaves out this fact. A
  // completed or paused goal shows its status even if it has a target.
  function statusOf({ status, progress_current, progress_target, progress_unit }: ProfileGoal) {
    if (status === 'completed' || status === 'paused') return t(`labels.goalStatus.${status}`);
    if (!progress_target) return undefined;
    // With 3 of 10 and the unit "km" this gives "3 / 10 km". Without a unit, `trim` removes the
    // space left at the end.
    return `${progress_current} / ${progress_target} ${progress_unit ?? ''}`.trim();
  }
  const content = (goal: ProfileGoal) => (
    <>
      <GoalRing goal={goal} />
      <span className="grid min-w-0 gap-0.5">
        <span className="vl-goal-tile__title wrap-anywhere">{goal.title}</span>
        <span className="vl-goal-tile__facts wrap-anywhere">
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
            <button
              type="button"
              className="vl-goal-tile"
              aria-disabled={busyIds.includes(goal.goal_id) || undefined}
              onClick={() => busyIds.includes(goal.goal_id) || onSelect(goal)}
            >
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
