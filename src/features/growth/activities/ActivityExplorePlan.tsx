/*
 * Renders one campaign as a card, with tabs to other campaigns, a summary with its progress, the
 * list of milestones, and a sheet with the rules. The parent owns the choice of campaign: a click
 * on a tab calls `onSelect`, and the card changes when the new `campaign` arrives. The card's own
 * state is the id of the campaign whose rules are open. Everything needed for check-ins and claims
 * travels in `actions` to the tasks and the sheet, so a benefit can be claimed from either place.
 */
import { useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { ActivityActions } from './activityActions.ts';
import { ActivityBenefitRow } from './ActivityBenefitRow.tsx';
import { ActivityExploreTask } from './ActivityExploreTask.tsx';
import { BenefitIcon, CampaignIcon } from './activityIcons.ts';
import { mainBenefits } from './campaign.ts';
import type { ActivityMilestoneProgress, UserActivityRecord } from './records.ts';

/**
 * The action props are inherited, so that they can be collected with a rest parameter and passed
 * on unchanged. A new prop that is meant for this card alone must be destructured, or it ends up
 * in `actions` as well.
 */
interface ActivityExplorePlanProps extends ActivityActions {
  /**
   * Use the separate `milestones` for lists, not `campaign.milestones`, which keeps the order in
   * which it was received.
   */
  campaign: UserActivityRecord;
  /**
   * Includes the campaign on display. The tabs appear from two campaigns on, as a single one
   * leaves nothing to switch to.
   */
  activities: readonly UserActivityRecord[];
  /** Sorted by `sequence`. */
  milestones: ActivityMilestoneProgress[];
  /** Empty if the campaign has no end. */
  endDate: string;
  /**
   * Gets the `campaign_id` of the clicked tab, even if that campaign is already shown.
   */
  onSelect: (campaignId: string) => void;
}

/**
 * Lists the milestones in full for the sheet, including descriptions and opening days that the
 * task list leaves out or shows just while a milestone is locked. It reuses `ActivityBenefitRow`
 * with the same actions, so a claim started here also shows as loading in the card behind it.
 */
function CampaignRules({
  campaign,
  milestones,
  endDate,
  ...actions
}: Omit<ActivityExplorePlanProps, 'activities' | 'onSelect'>) {
  const { t } = useTranslation();
  return (
    <div className="grid gap-5 text-sm">
      <div className="grid gap-1">
        <h3 className="text-base font-semibold wrap-anywhere">{campaign.name}</h3>
        {campaign.description && <p className="text-muted">{campaign.description}</p>}
        {endDate && (
          <p className="text-xs text-muted">{t('activityCenter.endsAt', { date: endDate })}</p>
        )}
      </div>
      <ol className="grid gap-4">
        {milestones.map((progress) => {
          // The row below gets the whole `progress` and not just the benefit, because it has to
          // find the user's grant there. The check of `opens_on_day` is against undefined, so that
          // a day of 0 would still be shown.
          const { milestone } = progress;
          return (
            <li key={milestone.milestone_id} className="grid gap-1.5 border-t border-line pt-4">
              <p className="flex flex-wrap items-baseline gap-x-2">
                <b className="font-medium wrap-anywhere">{milestone.name}</b>
                {milestone.opens_on_day !== undefined && (
                  <span className="text-xs text-muted">
                    {t('ui2.exploration.opensDay', { day: milestone.opens_on_day })}
                  </span>
                )}
              </p>
              {milestone.description && <p className="text-muted">{milestone.description}</p>}
              {milestone.benefits.map((benefit) => (
                <ActivityBenefitRow
                  key={benefit.benefit_id}
                  benefit={benefit}
                  progress={progress}
                  {...actions}
                />
              ))}
            </li>
          );
        })}
      </ol>
    </div>
  );
}

/** Shows a campaign: its main benefits and progress, and a list of its milestones. */
export function ActivityExplorePlan({
  campaign,
  activities,
  milestones,
  endDate,
  onSelect,
  ...actions
}: ActivityExplorePlanProps) {
  const { t } = useTranslation();
  // Ties the section to its heading, so that assistive technology announces the campaign's name.
  // `useId` keeps the id unique if several cards are on a page.
  const titleId = useId();
  /** Id of the campaign whose rules are open. */
  const [rulesOf, showRulesOf] = useState<string>();
  // Can be 0 for a campaign without milestones. The bar below therefore uses `Math.max(1, total)`,
  // because the `max` of a progress element must be greater than zero.
  const total = milestones.length;
  // Partial progress doesn't count. With 5 milestones, of which 2 are completed and 1 is in
  // progress, the text reads 2 / 5 and the bar is 40% full.
  const completed = milestones.filter(({ status }) => status === 'completed').length;
  // Appears twice, in the badge above the name and in the line below the tasks.
  const status = t(`activityCenter.status.${campaign.status}`);

  // The sheet at the end is open while `rulesOf` equals the id of the shown campaign. Comparing
  // ids instead of keeping a flag means that the rules of one campaign don't stay open over
  // another after a switch.
  return (
    <section aria-labelledby={titleId} className="vl-card flex flex-col overflow-hidden">
      {activities.length > 1 && (
        <nav
          aria-label={t('activityCenter.eyebrow')}
          className="flex gap-1 overflow-x-auto border-b border-line p-2"
        >
          {activities.map(({ campaign_id, name }) => {
            // Compares with the `campaign` prop and not with the last click, so the highlighted
            // tab matches the content below it.
            const isShown = campaign_id === campaign.campaign_id;
            return (
              <button
                key={campaign_id}
                type="button"
                aria-current={isShown ? 'page' : undefined}
                className={cn(
                  'vl-reach shrink-0 rounded-md px-3 py-1.5 text-sm transition-colors hover:text-ink',
                  isShown ? 'bg-surface font-medium text-ink' : 'text-muted',
                )}
                onClick={() => onSelect(campaign_id)}
              >
                {name}
              </button>
            );
          })}
        </nav>
      )}
      <div className="grid flex-1 lg:grid-cols-[minmax(0,5fr)_minmax(0,6fr)]">
        <div className="flex flex-col gap-5 bg-accent-soft p-6">
          <div className="grid justify-items-start gap-2">
            <Badge tone="neutral">{status}</Badge>
            <h2 id={titleId} className="text-2xl font-semibold text-balance wrap-anywhere">
              {campaign.name}
            </h2>
            {campaign.description && <p className="text-sm text-muted">{campaign.description}</p>}
            <Button
              variant="ghost"
              size="sm"
              className="-ml-3"
              onClick={() => showRulesOf(campaign.campaign_id)}
            >
              {t('ui2.exploration.rules')}
              <ChevronRightIcon size={14} />
            </Button>
          </div>
          <ul className="grid gap-2 text-sm">
            {mainBenefits(milestones).map(({ benefit_id, name }, index) => {
              // The first benefit gets the campaign's icon to stand out, so the order that
              // `mainBenefits` returns is visible to the user.
              const Icon = index === 0 ? CampaignIcon : BenefitIcon;
              return (
                <li key={benefit_id} className="flex items-center gap-2">
                  <Icon size={16} className="shrink-0 text-accent" />
                  {name}
                </li>
              );
            })}
          </ul>
          <div className="mt-auto grid gap-2 text-sm">
            <span className="text-muted">{t('activityCenter.progress')}</span>
            <p className="tabular-nums">
              <strong className="text-3xl font-semibold">{completed}</strong>
              <span className="ml-1.5 text-muted">/ {total}</span>
            </p>
            <progress
              max={Math.max(1, total)}
              value={completed}
              aria-label={t('activityCenter.progress')}
              className="h-1.5 w-full appearance-none overflow-hidden rounded-full bg-panel [&::-moz-progress-bar]:bg-accent-dark [&::-webkit-progress-bar]:bg-panel [&::-webkit-progress-value]:bg-accent-dark"
            />
            <p className="flex flex-wrap justify-between gap-x-4 text-xs text-muted">
              <span>{t('activityCenter.completedOf', { completed, total })}</span>
              {endDate && <span>{t('activityCenter.endsAt', { date: endDate })}</span>}
            </p>
          </div>
        </div>
        <div className="flex flex-col">
          <ol className="flex-1 px-5">
            {milestones.map((progress) => (
              <ActivityExploreTask
                key={progress.milestone.milestone_id}
                progress={progress}
                {...actions}
              />
            ))}
          </ol>
          <p className="flex flex-wrap items-center gap-2 border-t border-line px-5 py-3 text-xs text-muted">
            <BenefitIcon size={14} className="shrink-0" />
            <span className="min-w-0 flex-1 basis-[8rem]">{t('ui2.exploration.taskRewards')}</span>
            {status}
          </p>
        </div>
      </div>
      <FloatingSheet
        open={rulesOf === campaign.campaign_id}
        onClose={() => showRulesOf(undefined)}
        title={t('ui2.exploration.rules')}
      >
        <CampaignRules campaign={campaign} milestones={milestones} endDate={endDate} {...actions} />
      </FloatingSheet>
    </section>
  );
}
