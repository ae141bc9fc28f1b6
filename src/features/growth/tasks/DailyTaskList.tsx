/*
 * Renders the entries that `dailyTasks` selects, in the order it returns them. For each one,
 * `nextTier` supplies the goal and points to show, and `isTaskDone` decides between a check mark
 * and a link button. The kind of the task sets the icon, the label and the target of the link
 * together. `compact` changes only spacing and icon sizes, not which tasks appear.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { CheckIcon, MicIcon, Share2Icon } from '#ui/icons/icons.ts';
import type { GrowthHome } from '../home.ts';
import { dailyTasks, isTaskDone, nextTier } from './openTasks.ts';

/** Lists the tasks of today, each with a link to the page where the user can do it. */
export function DailyTaskList({ home, compact = false }: { home: GrowthHome; compact?: boolean }) {
  const { t } = useTranslation();
  return (
    <ul className={cn('grid grid-cols-1', compact ? 'gap-3' : 'gap-4')}>
      {dailyTasks(home).map((progress) => {
        const { task } = progress;
        // A finished task still gets a tier here: with tiers at 3 and 10 and a count of 10, the
        // row shows the goal of 10.
        const { target_count: count, xp_reward: xp } = nextTier(progress);
        // Every kind other than `external_share` is treated as a recording task, so a new kind
        // would get the microphone and the link to the record page.
        const isShare = task.kind === 'external_share';
        const Icon = isShare ? Share2Icon : MicIcon;
        // A goal of 1 has its own text; both texts receive the same values.
        const reward = count === 1 ? 'growthCenter.taskReward' : 'growthCenter.taskTierReward';
        return (
          <li key={task.task_id} className="flex flex-wrap items-center gap-3 text-sm">
            <span
              aria-hidden
              className={cn(
                'grid shrink-0 place-items-center rounded-md bg-accent-soft text-accent',
                compact ? 'size-8' : 'size-10',
              )}
            >
              <Icon size={compact ? 16 : 18} />
            </span>
            <div className="min-w-0 flex-1 basis-[6rem]">
              <p className="font-medium wrap-anywhere">{task.name}</p>
              {task.description && (
                <p className="truncate text-xs text-muted" data-tooltip={task.description}>
                  {task.description}
                </p>
              )}
              <p className="text-xs text-accent">{t(reward, { count, xp })}</p>
            </div>
            {isTaskDone(progress) ? (
              <span className="flex items-center gap-1 text-muted">
                <CheckIcon size={14} />
                {t('growthCenter.taskDone')}
              </span>
            ) : (
              <Button asChild size="sm" variant="secondary">
                <Link to={isShare ? appRoutes.timeline : appRoutes.record}>
                  {t(isShare ? 'growthCenter.doShare' : 'growthCenter.doRecord')}
                </Link>
              </Button>
            )}
          </li>
        );
      })}
    </ul>
  );
}
