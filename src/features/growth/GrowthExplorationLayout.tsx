/*
 * Arranges the growth page and chooses what to show from `home` and `error`: a skeleton when both
 * are missing, a failure view when there is an error but no `home`, and the level, check-in and
 * task cards once `home` exists, with a notice at the top if an error is set too. The campaign
 * slot and the invitation depend on neither value, so they appear even while `home` is loading or
 * has failed. The layout fetches nothing itself. It keeps the name of the open dialog and passes
 * the callbacks from its props down to the cards and dialogs.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { CheckInWeekCard } from './days/CheckInWeekCard.tsx';
import { ExplorationInviteAside } from './ExplorationInviteAside.tsx';
import type { GrowthCentreProps } from './growthCentre.ts';
import { GrowthDialogs } from './GrowthDialogs.tsx';
import { GrowthHeaderActions } from './GrowthHeaderActions.tsx';
import type { GrowthHome } from './home.ts';
import { LevelCard } from './levels/LevelCard.tsx';
import { DailyTaskList } from './tasks/DailyTaskList.tsx';
import { GrowthTaskList } from './tasks/GrowthTaskList.tsx';
import { hasGrowthTasks } from './tasks/openTasks.ts';
import { TodayTasksHeader } from './tasks/TodayTasksHeader.tsx';

/**
 * `home` is declared again as required, because the section is rendered after the check that it
 * exists, so nothing inside has to handle undefined. `rewardSlot` and `onRetry` are left out
 * because the layout uses them itself.
 */
interface MoreRewardsProps extends Omit<GrowthCentreProps, 'home' | 'rewardSlot' | 'onRetry'> {
  home: GrowthHome;
  onCalendar: () => void;
}

/** Shows the user's level, check-ins and tasks in a section that is collapsed at first. */
function MoreRewards({ home, onCalendar, ...centre }: MoreRewardsProps) {
  const { t } = useTranslation();
  // `action` goes to both the level card and the check-in card, so the two react to the same
  // running action. The cards stay mounted while the section is collapsed, because `details` hides
  // its content without React removing it.
  const { action, refreshing, error, onCheckIn, onRefresh, onClaim } = centre;
  return (
    <details className="group">
      <summary className="vl-card flex cursor-pointer list-none items-center gap-2 px-6 py-4 text-sm font-medium [&::-webkit-details-marker]:hidden">
        <ChevronRightIcon
          size={16}
          className="text-muted transition-transform group-open:rotate-90"
        />
        {t('ui2.exploration.moreRewards')}
      </summary>
      <div className="mt-4 grid grid-cols-1 gap-4 lg:grid-cols-2">
        <div className="vl-card p-6">
          <LevelCard home={home} emblem={76} action={action} onClaim={onClaim} />
        </div>
        <div className="grid grid-cols-1 content-start gap-4">
          <section className="vl-card p-6">
            <CheckInWeekCard
              home={home}
              action={action}
              refreshing={refreshing}
              error={error}
              onCheckIn={onCheckIn}
              onRefresh={onRefresh}
              onCalendar={onCalendar}
            />
          </section>
          <section className="vl-card grid grid-cols-1 gap-5 p-6">
            <TodayTasksHeader home={home} />
            <DailyTaskList home={home} />
          </section>
        </div>
        {hasGrowthTasks(home) && (
          <PageSection
            className="vl-card p-6 lg:col-span-2"
            title={t('growthCenter.growthTasks')}
            meta={t('growthCenter.growthTasksSub')}
          >
            <GrowthTaskList home={home} />
          </PageSection>
        )}
      </div>
    </details>
  );
}

/**
 * `error` is the text to show, and `cause` is the underlying failure. The two can differ: an
 * action may fail while `home` is still missing without an error of its own. The failure view then
 * gets an `Error` made from the text.
 */
interface GrowthExplorationLayoutProps extends GrowthCentreProps {
  /** The error of the request for `home`. */
  cause?: unknown;
}

/** Shows the campaigns with an invitation beside them, and below them the user's level, check-ins and tasks. */
export function GrowthExplorationLayout({
  home,
  cause,
  rewardSlot,
  onRetry,
  ...centre
}: GrowthExplorationLayoutProps) {
  const { t } = useTranslation();
  // Undefined means that no dialog is open. A single value instead of two flags keeps the calendar
  // and the ledger from being open together. It lives here because the header opens the ledger and
  // the section further down opens the calendar.
  const [dialog, setDialog] = useState<'calendar' | 'ledger'>();
  const { error, refreshing, action, onCheckIn, onRefresh } = centre;
  const closeDialog = () => setDialog(undefined);

  // The dialog opens at once, without waiting for the reload that follows. Opening the ledger from
  // the header starts no such reload.
  function openCalendar(): void {
    setDialog('calendar');
    onRefresh();
  }

  // An empty `error` is falsy and React renders nothing for it, so '' works as "no error" in the
  // conditions below. The second grid column of 18rem is added just when there is a slot. If
  // `rewardSlot` is undefined, the invitation takes the full width.
  return (
    <PageFrame width="wide">
      <PageHeader
        title={t('ui2.exploration.title')}
        actions={
          <GrowthHeaderActions
            hasHome={home !== undefined}
            refreshing={refreshing}
            onHistory={() => setDialog('ledger')}
            onRefresh={onRefresh}
          />
        }
      />
      {error && home && <ErrorNotice message={error} onRetry={onRetry} />}
      {error && !home && <LoadFailedView cause={cause ?? new Error(error)} onRetry={onRetry} />}
      <div
        className={cn(
          'grid grid-cols-1 items-stretch gap-4',
          rewardSlot !== undefined && 'xl:grid-cols-[minmax(0,1fr)_18rem]',
        )}
      >
        {rewardSlot}
        <ExplorationInviteAside />
      </div>
      {!home && !error && (
        <div className="grid grid-cols-2 gap-4">
          <Skeleton className="h-40" />
          <Skeleton className="h-40" />
        </div>
      )}
      {home && (
        <>
          <MoreRewards {...centre} home={home} onCalendar={openCalendar} />
          <GrowthDialogs
            home={home}
            dialog={dialog}
            error={error}
            refreshing={refreshing}
            action={action}
            onRefresh={onRefresh}
            onRetry={onRetry}
            onCheckIn={onCheckIn}
            onClose={closeDialog}
          />
        </>
      )}
    </PageFrame>
  );
}
