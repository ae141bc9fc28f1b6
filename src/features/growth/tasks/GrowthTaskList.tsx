/*
 * Splits the longer tasks with `growthTasks` into open ones, each with a progress bar and a note,
 * and done ones, joined into a single line with their total points. The goal, the points and the
 * bar of an open task all come from the tier that `nextTier` returns, so they move on together
 * when a tier is reached. Either half is left out when it is empty.
 */
import { formatList } from '#i18n/formatList.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import { CheckIcon, FlameIcon, ListChecksIcon, RouteIcon } from '#ui/icons/icons.ts';
import { GrowthBar } from '../GrowthBar.tsx';
import type { GrowthHome } from '../home.ts';
import { percentOf } from '../percentOf.ts';
import { growthTasks, nextTier } from './openTasks.ts';

/** Returns the text below the progress bar of a task. */
function noteOf(t: Translate, progress: GrowthTaskProgressRecord, streakDays: number): string {
  const { task, current_count } = progress;
  const { target_count, xp_reward: xp } = nextTier(progress);
  if (task.kind === 'streak_active') {
    // Uses the higher of the task's own count and the user's streak. With a goal of 10, a count of
    // 4 and a streak of 6, 4 days remain. A streak beyond the goal gives 0, not a negative number.
    const days = Math.max(0, target_count - Math.max(current_count, streakDays));
    return t('growthCenter.streakNext', { days, xp });
  }
  // Tasks with tiers skip this note and show their description.
  if (task.period === 'lifetime' && task.tiers.length === 0)
    return t('growthCenter.lifetimeNote', { xp });
  // An empty description leaves out the paragraph, as the caller checks the note first.
  return task.description;
}

function iconOf({ kind, period }: GrowthTaskProgressRecord['task']) {
  // The kind goes before the period, so a streak task gets the flame even if its period is
  // `lifetime`.
  if (kind === 'streak_active') return FlameIcon;
  return period === 'lifetime' ? RouteIcon : ListChecksIcon;
}

/** Lists the tasks that take longer than a day. The completed tasks share one line. */
export function GrowthTaskList({ home }: { home: GrowthHome }) {
  const { t } = useTranslation();
  const { open, done } = growthTasks(home);
  // Follows the order of `done`; the result is shown only if at least one task is done.
  const names = formatList(done.map(({ task }) => task.name));
  return (
    <div className="grid gap-4 text-sm">
      {open.length > 0 && (
        <ul className="grid gap-4">
          {open.map((progress) => {
            const { task, current_count: current } = progress;
            // The count isn't restarted per tier: with tiers at 3 and 10, a count of 5 shows as 5
            // of 10 and fills half of the bar.
            const { target_count: target, xp_reward: xp } = nextTier(progress);
            const Icon = iconOf(task);
            const note = noteOf(t, progress, home.streak_days);
            return (
              <li key={task.task_id} className="flex gap-3">
                <span
                  aria-hidden
                  className="grid size-10 shrink-0 place-items-center rounded-md bg-accent-soft text-accent"
                >
                  <Icon size={18} />
                </span>
                <div className="grid min-w-0 flex-1 gap-1.5">
                  <p className="flex flex-wrap items-baseline gap-x-2">
                    <span className="font-medium wrap-anywhere">{task.name}</span>
                    <span className="text-xs text-accent">+{xp} XP</span>
                    <span className="ml-auto text-xs text-muted tabular-nums">
                      {t('growthCenter.growthGoal', { current, target })}
                    </span>
                  </p>
                  <GrowthBar percent={percentOf(current, target)} />
                  {note && <p className="text-xs text-muted">{note}</p>}
                </div>
              </li>
            );
          })}
        </ul>
      )}
      {done.length > 0 && (
        <p className="flex items-start gap-2 text-muted">
          <CheckIcon size={16} className="mt-0.5 shrink-0 text-accent" />
          <span className="flex-1">{t('growthCenter.growthDone', { names })}</span>
          <span className="text-accent">
            {t('growthCenter.growthDoneXp', {
              xp: done.reduce((total, { earned_xp }) => total + earned_xp, 0),
            })}
          </span>
        </p>
      )}
    </div>
  );
}
