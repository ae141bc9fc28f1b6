import type { ProfileGoal } from '#features/profile/goal.ts';
import { CheckIcon, PauseIcon } from '#ui/icons/icons.ts';
import { goalProgress } from './goalProgress.ts';
import './goals.css';

const radius = 14;
const circumference = 2 * Math.PI * radius;

function RingCenter({ goal: { kind, status }, progress }: { goal: ProfileGoal; progress: number }) {
  if (status === 'completed') return <CheckIcon size={16} strokeWidth={2.6} />;
  if (status === 'paused') return <PauseIcon size={14} />;
  return kind === 'one_time' || kind === 'unspecified' ? null : Math.round(progress * 100);
}

/** How far a goal has come. One that is reached in one go has no part of the way. */
export function GoalRing({ goal }: { goal: ProfileGoal }) {
  const { kind, status = 'active' } = goal;
  const progress = goalProgress(goal);
  const isStepless = kind === 'one_time' || kind === 'unspecified';
  const drawn = isStepless && status !== 'completed' ? 0 : progress;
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
      <RingCenter goal={goal} progress={progress} />
    </span>
  );
}
