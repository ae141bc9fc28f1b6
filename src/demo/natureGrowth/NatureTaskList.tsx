/*
 * Lists the growth tasks in their sort order, each with a ring, its XP and either a link or a
 * status text. shownProgress turns a progress record into the numbers to display, and Ring draws
 * the percentage. Trailing decides between the link and the text. All of them rely on isDone, so
 * the ring, the icon and the link agree on whether a task is over.
 */
import { Link } from 'react-router';
import { clamp } from '#base/clamp.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import { appRoutes } from '#routing/paths.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import {
  CheckIcon,
  ChevronRightIcon,
  FlameIcon,
  type IconComponent,
  ListChecksIcon,
  MicVocalIcon,
  Share2Icon,
  SproutIcon,
} from '#ui/icons/icons.ts';
import { natureCopy } from './natureCopy.ts';

type Kind = GrowthTaskProgressRecord['task']['kind'];

/**
 * Kinds without an entry get the general list icon in NatureTaskList.
 */
const icons: Partial<Record<NonNullable<Kind>, IconComponent>> = {
  external_share: Share2Icon,
  valid_moment: MicVocalIcon,
  streak_active: FlameIcon,
};
/**
 * The constant type keeps each labelKey as an exact text key instead of any string. A new kind
 * here also needs a comparison in Trailing, which names the kinds one by one.
 */
const links = {
  valid_moment: { to: appRoutes.record, labelKey: 'rewardExperience.recordAction' },
  external_share: { to: appRoutes.timeline, labelKey: 'rewardExperience.shareAction' },
} as const;

/**
 * Done means that the task takes no more progress for now, not just that it was completed.
 */
const isDone = ({ status, capped }: GrowthTaskProgressRecord): boolean =>
  status === 'completed' || status === 'expired' || capped;

/**
 * Returns the progress to show for a task. If the task has several tiers, this is the progress towards the next tier.
 */
function shownProgress(progress: GrowthTaskProgressRecord) {
  const { task, current_count, target_count, earned_xp } = progress;
  // Finds the lowest tier that is still ahead. With tiers at 3, 7 and 14 and a count of 5, this is
  // the one at 7. It is undefined if there are no tiers or all are reached. The filter makes a new
  // array, so the tiers of the task keep their order.
  const [tier] = task.tiers
    .filter((each) => each.target_count > current_count)
    .toSorted((one, other) => one.target_count - other.target_count);
  // Falls back to the target of the whole task when no tier is ahead. The minimum of 1 prevents a
  // division by zero below.
  const target = Math.max(1, tier?.target_count ?? target_count);
  const done = isDone(progress);
  // A finished task shows the XP it has earned and a full ring, and an open one shows the XP it
  // can still bring. Progress counts from zero and not from the last tier, so 5 of 7 gives about
  // 71 percent. The count never exceeds the target, so 9 of 7 shows as 7 / 7.
  return {
    done,
    target,
    count: Math.min(current_count, target),
    xp: done ? earned_xp : (tier?.xp_reward ?? task.xp_reward),
    percent: done ? 100 : clamp((current_count / target) * 100, 0, 100),
  };
}

function Ring({ percent, icon: Icon }: { percent: number; icon: IconComponent }) {
  // A pathLength of 100 lets the dash values below be percentages, independent of the radius. The
  // dash covers the full circle, and the offset hides the rest: at 25 percent it is 75, which
  // leaves a quarter visible. The svg is rotated because a circle starts at the right, and the
  // ring should start at the top.
  const circle = { cx: 20, cy: 20, r: 17, pathLength: 100, fill: 'none', strokeWidth: 3 };
  return (
    <span className="relative grid size-11 shrink-0 place-items-center text-accent" aria-hidden>
      <svg viewBox="0 0 40 40" className="absolute inset-0 -rotate-90">
        <circle {...circle} className="stroke-ink/10" />
        <circle
          {...circle}
          className="stroke-accent transition-[stroke-dashoffset] duration-500 motion-reduce:transition-none"
          strokeDasharray={100}
          strokeDashoffset={100 - percent}
        />
      </svg>
      <Icon size={17} />
    </span>
  );
}

function Trailing({ progress }: { progress: GrowthTaskProgressRecord }) {
  const { t } = useTranslation();
  const { task, status, capped } = progress;
  // The comparisons narrow the kind to the keys of links, so the lookup is type-safe. Other kinds
  // have no link.
  const link =
    task.kind === 'valid_moment' || task.kind === 'external_share' ? links[task.kind] : undefined;
  // A finished task drops its link and shows its status instead, as following the link would bring
  // no progress.
  if (link && !isDone(progress))
    return (
      <Link
        to={link.to}
        className="vl-reach flex shrink-0 items-center gap-0.5 text-sm font-medium text-accent-dark hover:underline"
      >
        {t(link.labelKey)}
        <ChevronRightIcon size={14} />
      </Link>
    );
  // The daily limit comes before the status, because a capped task can still have another status,
  // such as 'in_progress'. A missing status also reads as in progress.
  return (
    <span className="shrink-0 text-xs text-muted">
      {capped
        ? t('rewardExperience.dailyLimit')
        : t(`growth.taskStatus.${status ?? 'in_progress'}`)}
    </span>
  );
}

/** Shows each task with a progress ring, except check-ins and invitations, which the page shows elsewhere. */
export function NatureTaskList({ tasks }: { tasks: GrowthTaskProgressRecord[] }) {
  const { t } = useTranslation();
  // Tasks with the same sort_order keep the order they have in tasks, since the sorting is stable.
  // The filter also means that the empty message appears when only check-ins and invitations
  // exist.
  const shown = tasks
    .filter(({ task: { kind } }) => kind !== 'referral_qualified' && kind !== 'daily_check_in')
    .toSorted((one, other) => one.task.sort_order - other.task.sort_order);
  return (
    <section className="vl-card vl-nature-card">
      <header>
        <h2>
          <SproutIcon size={18} className="text-accent" />
          {natureCopy.tasksTitle}
        </h2>
      </header>
      <p className="-mt-3 text-sm text-muted">{natureCopy.tasksHint}</p>
      {shown.length === 0 && <EmptyState compact title={t('growth.tasksEmpty')} />}
      <ul className="grid gap-4">
        {shown.map((progress) => {
          const { task } = progress;
          // A target of 1 hides the count, since 0 / 1 would say nothing beyond the ring. Zero XP
          // is hidden as well.
          const { done, target, count, xp, percent } = shownProgress(progress);
          // The check mark replaces the icon of the kind once a task is done. A missing kind or
          // one without an icon falls through to the list icon.
          const icon = done ? CheckIcon : ((task.kind && icons[task.kind]) ?? ListChecksIcon);
          return (
            <li key={task.task_id} className="flex flex-wrap items-center gap-3">
              <Ring percent={percent} icon={icon} />
              <div className="min-w-0 flex-1 basis-[6rem]">
                <p className="font-medium wrap-anywhere">{task.name}</p>
                <p className="flex gap-2 text-xs text-muted tabular-nums">
                  {target > 1 && (
                    <span>
                      {count} / {target}
                    </span>
                  )}
                  {xp > 0 && <span className="text-accent-dark">+{xp} XP</span>}
                </p>
              </div>
              <Trailing progress={progress} />
            </li>
          );
        })}
      </ul>
    </section>
  );
}
