/*
 * Renders one milestone as a list item: an icon, the name, an action or a status text, the
 * benefits, and a line of progress. The milestone's status and its completion rule drive these
 * choices. An open milestone in a campaign that isn't read-only offers its action, which is either
 * a check-in on the spot or a link to the page where the work is done. Otherwise a text tells why
 * there is nothing to do.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { CheckIcon, ChevronRightIcon, FileInputIcon, NotebookPenIcon } from '#ui/icons/icons.ts';
import { checkInAction, isOtherRunning } from '../growthAction.ts';
import type { ActivityActions } from './activityActions.ts';
import { ActivityBenefitRow } from './ActivityBenefitRow.tsx';
import { completionIcons } from './activityIcons.ts';
import type { ActivityMilestoneProgress, MilestoneCompletionRecord } from './records.ts';

/** Whether the user can work on a milestone now. */
const isStageOpen = (
  { kind }: MilestoneCompletionRecord,
  status: ActivityMilestoneProgress['status'],
): boolean => kind !== 'unspecified' && (status === 'available' || status === 'in_progress');

/**
 * Covers the kinds that are done on another page. 'check_in' has no entry because its button acts
 * in place, and 'unspecified' has none because it leads nowhere.
 */
const taskPaths = {
  moment: appRoutes.record,
  ai_question: appRoutes.chat,
  referral: appRoutes.growthInvite,
};

/**
 * `kind` comes from the milestone's completion rule. The caller checks `readOnly` and the status
 * before rendering the action, so neither is tested again here.
 */
interface ActivityStageActionProps extends ActivityActions {
  kind: MilestoneCompletionRecord['kind'];
}

/** Shows the button or link for the action that completes a milestone. */
function ActivityStageAction({ kind, action, checkedIn, onCheckIn }: ActivityStageActionProps) {
  const { t } = useTranslation();
  if (kind === 'unspecified') return null;
  // The button stays visible after a check-in, but disabled and with another label, as the
  // milestone can remain open when it needs several days.
  if (kind === 'check_in')
    return (
      <Button
        size="sm"
        disabled={checkedIn || isOtherRunning(action, checkInAction)}
        loading={action === checkInAction}
        onClick={onCheckIn}
      >
        {t(checkedIn ? 'growth.checkedIn' : 'activityCenter.action.check_in')}
      </Button>
    );
  // By now 'unspecified' and 'check_in' have been handled, which narrows `kind` to the keys of
  // `taskPaths`. A new kind needs a path there or a branch above.
  return (
    <Button asChild size="sm" variant="secondary">
      <Link to={taskPaths[kind]}>
        {t(`activityCenter.action.${kind}`)}
        <ChevronRightIcon size={14} />
      </Link>
    </Button>
  );
}

interface ActivityExploreTaskProps extends ActivityActions {
  progress: ActivityMilestoneProgress;
}

/** Shows the kind of action that a milestone requires, or a check mark if the milestone is completed. */
function TaskIcon({ progress: { status, milestone } }: { progress: ActivityMilestoneProgress }) {
  const { completion } = milestone;
  const size = 17;
  if (status === 'completed') return <CheckIcon size={size} />;
  // A 'moment' can accept several actions, and the first match decides: if both text notes and
  // audio imports count, the notebook icon is shown. With neither, the general icon for the kind
  // is used below.
  if (completion.kind === 'moment') {
    if (completion.actions.includes('text_note_created')) return <NotebookPenIcon size={size} />;
    if (completion.actions.includes('audio_imported')) return <FileInputIcon size={size} />;
  }
  const Icon = completionIcons[completion.kind];
  return <Icon size={size} />;
}

/** Shows how often the user has done the required action. */
function ProgressLine({ progress }: { progress: ActivityMilestoneProgress }) {
  const { t } = useTranslation();
  const { current_count: current, status, milestone } = progress;
  const { kind, target_count: target, distinct_local_days: days } = milestone.completion;
  // Hides a count that would say nothing new. With a target of 1, no required days and the status
  // 'available', there is no line. A target of 3, a required number of days or the status
  // 'in_progress' brings it back.
  if (target <= 1 && days <= 0 && status !== 'in_progress') return null;
  return (
    <p className="text-xs wrap-anywhere hyphens-auto text-muted tabular-nums">
      {t(`activityCenter.completion.${kind}`, { current, target })}
      {days > 0 && (
        <span className="ml-2">
          {t('activityCenter.distinctDays', {
            current: progress.distinct_local_days,
            target: days,
          })}
        </span>
      )}
    </p>
  );
}

/** Shows a milestone of a campaign, with its benefits and the user's progress. */
export function ActivityExploreTask({ progress, ...actions }: ActivityExploreTaskProps) {
  const { t } = useTranslation();
  const { milestone, status } = progress;
  const { completion, opens_on_day: day } = milestone;
  const isDone = status === 'completed';
  // Shown in place of the action. A locked milestone names its opening day if it has one, and
  // falls back to the plain status text if not.
  const label =
    status === 'locked' && day !== undefined
      ? t('ui2.exploration.opensDay', { day })
      : t(`activityCenter.status.${status}`);
  // `readOnly` removes the action here, while the benefit rows stay and disable their claim
  // buttons. A kind of 'unspecified' is not open for `isStageOpen`, so it gets the text and not an
  // empty space.
  return (
    <li className="flex items-start gap-3 border-b border-line py-4 text-sm last:border-0">
      <span
        aria-hidden
        className={cn(
          'grid size-9 shrink-0 place-items-center rounded-full',
          isDone ? 'bg-accent text-accent-foreground' : 'bg-surface text-muted',
        )}
      >
        <TaskIcon progress={progress} />
      </span>
      <div className="grid min-w-0 flex-1 gap-1.5">
        <div className="flex min-h-9 flex-wrap items-center gap-x-3 gap-y-1.5">
          <p
            className={cn(
              'min-w-0 flex-[1_1_8rem] font-medium wrap-anywhere',
              isDone && 'text-muted',
            )}
          >
            {milestone.name}
          </p>
          {!actions.readOnly && isStageOpen(completion, status) ? (
            <ActivityStageAction kind={completion.kind} {...actions} />
          ) : (
            <span className="text-xs text-muted">{label}</span>
          )}
        </div>
        {milestone.benefits.map((benefit) => (
          <ActivityBenefitRow
            key={benefit.benefit_id}
            benefit={benefit}
            progress={progress}
            {...actions}
          />
        ))}
        <ProgressLine progress={progress} />
      </div>
    </li>
  );
}
