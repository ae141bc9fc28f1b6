/*
 * Draws a goal as a small ring: the arc shows the progress, and the centre shows a tick, a pause
 * sign or the percentage.
 */
import type { ProfileGoal } from '#features/profile/goal.ts';
import { CheckIcon, PauseIcon } from '#ui/icons/icons.ts';
import { goalProgress } from './goalProgress.ts';
import './goals.css';

const radius = 14;
/**
 * The arc is a dash of this length times the progress. At 0.25 it is about 22 of 88 units.
 */
const circumference = 2 * Math.PI * radius;

/** It is reached in one go, and has no part of the way. */
const isStepless = ({ kind }: ProfileGoal) => kind === 'one_time' || kind === 'unspecified';

/**
 * The status comes before the progress, so a paused habit shows the pause sign instead of its
 * percentage.
 */
function RingCenter({ goal }: { goal: ProfileGoal }) {
  const { status } = goal;
  if (status === 'completed') return <CheckIcon size={16} strokeWidth={2.6} />;
  if (status === 'paused') return <PauseIcon size={14} />;
  return isStepless(goal) ? null : Math.round(goalProgress(goal) * 100);
}

/** How far a goal has come. */
export function GoalRing({ goal }: { goal: ProfileGoal }) {
  const { status = 'active' } = goal;
  // A stepless goal has no arc until it is completed.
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
