/*
 * Lays out the growth page in two columns on the web and in one column elsewhere, from data and
 * callbacks that the parent passes in. While `home` is undefined, the page shows placeholders or
 * an error, and the cards and dialogs appear once it is known. Cards report user actions through
 * the parent's callbacks, and fresh data comes back as new props. The view itself keeps one piece
 * of state, the open dialog, which the cards, the header and the rows set and the sheets at the
 * end read.
 */
import { type ReactNode, useState } from 'react';
import { CheckInWeekCard } from '#features/growth/days/CheckInWeekCard.tsx';
import type { GrowthCentreProps } from '#features/growth/growthCentre.ts';
import { GrowthDialogs } from '#features/growth/GrowthDialogs.tsx';
import { GrowthHeaderActions } from '#features/growth/GrowthHeaderActions.tsx';
import type { GrowthHome } from '#features/growth/home.ts';
import { LevelCard } from '#features/growth/levels/LevelCard.tsx';
import { DailyTaskList } from '#features/growth/tasks/DailyTaskList.tsx';
import { GrowthTaskList } from '#features/growth/tasks/GrowthTaskList.tsx';
import { growthTasks, hasGrowthTasks } from '#features/growth/tasks/openTasks.ts';
import { TodayTasksHeader } from '#features/growth/tasks/TodayTasksHeader.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { type GrowthCenterForm, useGrowthCenterForm } from './growthCenterForm.ts';
import { InviteBar } from './InviteBar.tsx';

/**
 * Adds the layout and the starting level to the props of the growth centre. `home` may be
 * undefined, and the view then renders neither cards nor dialogs.
 */
interface GrowthCenterViewProps extends GrowthCentreProps {
  /** The layout of the page. If undefined, the layout depends on the device. */
  platform?: GrowthCenterForm;
  /** The level to show first. If undefined, the user's own level is shown. */
  initialLevel?: number;
}

interface RowButtonProps {
  /**
   * Small text at the right end of the row. If undefined or empty, nothing is rendered for it.
   */
  meta?: string;
  onClick: () => void;
  children: ReactNode;
}

/**
 * The negative margin cancels the padding, so the label lines up with the content above while the
 * hover background reaches a little past it on both sides. `type="button"` keeps a click from
 * submitting a surrounding form.
 */
const RowButton = ({ meta, onClick, children }: RowButtonProps) => (
  <button
    type="button"
    className="-mx-2 flex min-h-11 items-center gap-2 rounded-md px-2 text-left text-sm hover:bg-surface"
    onClick={onClick}
  >
    <span className="flex-1 font-medium">{children}</span>
    {meta && <span className="text-xs text-muted">{meta}</span>}
    <ChevronRightIcon size={16} className="text-faint" />
  </button>
);

/**
 * Two blocks that roughly hold the place of the cards. They are shown only if there is neither
 * data nor an error, so a failed first load shows the notice alone and not endless placeholders.
 */
const Loading = () => (
  <div className="grid gap-4">
    <Skeleton className="h-28" />
    <Skeleton className="h-64" />
  </div>
);

/** Shows the user's level, check-ins, tasks and invitations on one page. */
export function GrowthCenterView({
  platform,
  initialLevel,
  home,
  rewardSlot,
  ...centre
}: GrowthCenterViewProps) {
  const { t } = useTranslation();
  // A given `platform` wins over the device. Otherwise the result can change while the page is
  // open, for example when a window is made narrower than a tablet.
  const form = useGrowthCenterForm(platform);
  // One value for all dialogs, so at most one is open, and undefined means none. It is kept above
  // the two layouts: a change of layout mounts the cards anew, but an open dialog stays open.
  const [dialog, setDialog] = useState<'calendar' | 'ledger' | 'growth'>();
  const { error, refreshing, action, onRefresh, onRetry, onCheckIn, onClaim } = centre;
  // `android` and `h5` share the one-column layout here. They differ only in the invitation bar,
  // which is why `form` itself is passed on to it.
  const isWeb = form === 'web';
  const closeDialog = () => setDialog(undefined);
  const openLedger = () => setDialog('ledger');

  // Opens the calendar at once and asks for new data at the same time. The dialog first shows the
  // data at hand and is updated when the parent passes a new `home`.
  function openCalendar(): void {
    setDialog('calendar');
    onRefresh();
  }

  // A function that returns elements, called as `levelCard(home)` and not used as a component. As
  // a component it would be a new type on each render, and React would mount the card again and
  // drop its state. The parameter also gives the body a `home` that can't be undefined.
  const levelCard = (known: GrowthHome) => (
    <div className="vl-card p-6">
      <LevelCard
        home={known}
        initialLevel={initialLevel}
        emblem={isWeb ? 96 : 76}
        action={action}
        onClaim={onClaim}
      />
    </div>
  );
  // Called in the same way as `levelCard`. It gets `error` as well, because the check-in button is
  // disabled after an error.
  const weekCard = (known: GrowthHome) => (
    <div className="vl-card p-6">
      <CheckInWeekCard
        home={known}
        action={action}
        refreshing={refreshing}
        error={error}
        onCheckIn={onCheckIn}
        onRefresh={onRefresh}
        onCalendar={openCalendar}
      />
    </div>
  );

  // An error doesn't hide data that is already there: the notice appears above the cards. Without
  // the web header, the history is opened by a row below the daily tasks. The growth tasks have a
  // section of their own on the web, while the single column shows only a row with the number of
  // open ones, which opens the sheet. Both places are left out if `hasGrowthTasks` returns false.
  return (
    <div className="grid grid-cols-1 gap-4">
      {isWeb && (
        <header className="flex items-center gap-2">
          <h1 className="flex-1 text-xl font-semibold">{t('growth.title')}</h1>
          <GrowthHeaderActions
            hasHome={home !== undefined}
            refreshing={refreshing}
            onHistory={() => setDialog('ledger')}
            onRefresh={onRefresh}
          />
        </header>
      )}
      {error && <ErrorNotice message={error} onRetry={onRetry} />}
      {rewardSlot}
      {!home && !error && <Loading />}
      {home && isWeb && (
        <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]">
          <div className="grid gap-4">
            {levelCard(home)}
            <div className="vl-card grid grid-cols-1 gap-5 p-6">
              <TodayTasksHeader home={home} />
              <DailyTaskList home={home} />
            </div>
          </div>
          <div className="grid gap-4">
            {weekCard(home)}
            <InviteBar home={home} form={form} />
            {hasGrowthTasks(home) && (
              <PageSection
                className="vl-card p-6"
                title={t('growthCenter.growthTasks')}
                meta={t('growthCenter.growthTasksSub')}
              >
                <GrowthTaskList home={home} />
              </PageSection>
            )}
          </div>
        </div>
      )}
      {home && !isWeb && (
        <>
          {levelCard(home)}
          {weekCard(home)}
          <div className="vl-card grid grid-cols-1 gap-4 p-6">
            <TodayTasksHeader home={home} />
            <DailyTaskList home={home} compact />
            <div className="grid border-t border-line pt-2">
              {hasGrowthTasks(home) && (
                <RowButton
                  meta={t('growthCenter.growthOpen', { count: growthTasks(home).open.length })}
                  onClick={() => setDialog('growth')}
                >
                  {t('growthCenter.growthTasks')}
                </RowButton>
              )}
              <RowButton onClick={openLedger}>{t('growthCenter.history')}</RowButton>
            </div>
          </div>
          <InviteBar home={home} form={form} />
        </>
      )}
      {home && (
        <>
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
          <FloatingSheet
            open={dialog === 'growth'}
            onClose={closeDialog}
            title={t('growthCenter.growthTasks')}
          >
            <GrowthTaskList home={home} />
          </FloatingSheet>
        </>
      )}
    </div>
  );
}
