/*
 * Shows a row of seven days and, below it, either the check-in button or a confirmation.
 * Everything is derived from home on each render, apart from a small state that remembers whether
 * the check-in happened while the card was on screen. The card changes nothing itself: a click
 * calls onCheckIn, and the new state arrives later through home. The hint about the next streak
 * reward comes from nextStreakStep and disappears once the user has checked in.
 */
import { useState } from 'react';
import { checkedInDays } from '#features/growth/days/checkedInDays.ts';
import { dayText, fullDayText } from '#features/growth/days/growthDay.ts';
import { useGrowthToday } from '#features/growth/days/useGrowthToday.ts';
import { checkInAction } from '#features/growth/growthAction.ts';
import type { GrowthCentreProps } from '#features/growth/growthCentre.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { isTaskOffered } from '#features/growth/tasks/openTasks.ts';
import { daysAfter } from '#i18n/isoDays.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { CheckIcon, LeafIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { nextStreakStep } from '../growth/nextStreakStep.ts';
import { natureCopy } from './natureCopy.ts';

type NatureCheckInCardProps = Pick<
  GrowthCentreProps,
  'action' | 'refreshing' | 'error' | 'onCheckIn' | 'onRefresh'
> & { home: GrowthHome };

/**
 * Completed tasks are kept here, unlike in nextStreakStep, because the confirmation still needs
 * their XP after the check-in. The first match wins, and the result is undefined if no check-in
 * task is open.
 */
const checkInTaskOf = ({ tasks, level }: GrowthHome) =>
  tasks.find(
    ({ task, status, capped }) =>
      task.kind === 'daily_check_in' &&
      status !== 'expired' &&
      !capped &&
      isTaskOffered(task, level),
  );

interface DayProps {
  day: string;
  isToday: boolean;
  isChecked: boolean;
}

/**
 * The circle and the short label are hidden from screen readers, which get the full date and the
 * check mark from the last span instead. Number removes the leading zero, so a day that ends in 07
 * shows 7.
 */
const Day = ({ day, isToday, isChecked }: DayProps) => (
  <li
    aria-current={isToday ? 'date' : undefined}
    className="grid justify-items-center gap-1 text-xs text-muted"
  >
    <span
      aria-hidden
      className={cn(
        'grid size-9 place-items-center rounded-full border-2 text-sm tabular-nums',
        isChecked ? 'border-accent bg-accent text-accent-foreground' : 'border-line',
        isToday && !isChecked && 'border-accent text-accent',
      )}
    >
      {isChecked ? <CheckIcon size={16} strokeWidth={3} /> : Number(day.slice(-2))}
    </span>
    <span aria-hidden>{isToday ? '今天' : dayText(day, { weekday: 'narrow' })}</span>
    <span className="sr-only">
      {fullDayText(day)}
      {isChecked && ' · ✓'}
    </span>
  </li>
);

/** Shows the check-ins of the last seven days, and the button for today's check-in. */
export function NatureCheckInCard({
  home,
  action,
  refreshing,
  error,
  onCheckIn,
  onRefresh,
}: NatureCheckInCardProps) {
  const today = useGrowthToday(onRefresh);
  const { checked_in_today: isCheckedIn, streak_days } = home;
  // The state is set during rendering, so React renders again before it shows the old text. The
  // comparison is needed to stop this from looping: after the update both values are equal. Going
  // from false to true turns the congratulation on, and going back to false turns it off. A page
  // opened after the check-in starts with celebrates as false and shows the plain text.
  const [known, setKnown] = useState({ isCheckedIn, celebrates: false });
  // Congratulate the user only after a check-in on this page, not after an earlier check-in.
  if (known.isCheckedIn !== isCheckedIn) setKnown({ isCheckedIn, celebrates: isCheckedIn });
  const { celebrates } = known;

  const checked = checkedInDays(home);
  // During a refresh or after an error, home may be out of date, so today's circle is not filled
  // then. The earlier days do not depend on this.
  const todayIsChecked = isCheckedIn && !error && !refreshing;
  const step = nextStreakStep(home);
  const task = checkInTaskOf(home);
  // Zero hides the XP on the button. This is the case without an open task, after the check-in and
  // for a completed task.
  const bonus = task && !isCheckedIn && task.status !== 'completed' ? task.task.xp_reward : 0;
  // Only a check-in or a refresh shows the loading state. Another action, such as a claim,
  // disables the button without it.
  const busy = action === checkInAction || refreshing;
  return (
    <section className="vl-card vl-nature-card">
      <header>
        <h2>
          <LeafIcon size={18} className="text-accent" />
          {natureCopy.checkInTitle}
        </h2>
        <span className="text-sm text-muted">{natureCopy.streak(streak_days)}</span>
      </header>
      <ol className="grid grid-cols-7">
        {[-6, -5, -4, -3, -2, -1, 0].map((offset) => {
          // The offsets run from -6 to 0, so the oldest day is on the left and today is on the
          // right.
          const day = daysAfter(today, offset);
          const isToday = offset === 0;
          return (
            <Day
              key={day}
              day={day}
              isToday={isToday}
              isChecked={isToday ? todayIsChecked : checked.has(day)}
            />
          );
        })}
      </ol>
      {!isCheckedIn && step && (
        <p className="flex items-center gap-1.5 text-sm text-muted">
          <SparklesIcon size={15} className="text-warn" />
          {natureCopy.milestone(step.days, step.xp)}
        </p>
      )}
      {isCheckedIn ? (
        <output className="flex items-center justify-center gap-2 rounded-md bg-accent-soft p-3 font-medium text-accent-dark">
          <CheckIcon size={17} />
          {celebrates ? natureCopy.justChecked : natureCopy.checkedIn}
          {celebrates && <b>+{task?.task.xp_reward ?? 0} XP</b>}
        </output>
      ) : (
        <div className="grid gap-2 text-center">
          <Button
            loading={busy}
            disabled={action !== undefined || refreshing || error !== ''}
            onClick={onCheckIn}
          >
            {!busy && <LeafIcon size={16} />}
            {natureCopy.checkIn}
            {bonus > 0 && <span>+{bonus} XP</span>}
          </Button>
          <p className="text-xs text-muted">{natureCopy.checkInHint}</p>
        </div>
      )}
    </section>
  );
}
