import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { isOutdatedError } from '#transport/failures/errors.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useIsPast } from '#ui/environment/useIsPast.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { readGrowthHome } from './accountGrowth.ts';
import { nextCampaignChange } from './activities/campaign.ts';
import type { UserActivityRecord } from './activities/records.ts';
import { growthApi } from './api.ts';
import { activityAction, checkInAction, type GrowthActionToken } from './growthAction.ts';
import { onGrowthNews } from './growthNews.ts';
import type { GrowthHome } from './home.ts';

type Activities = UserActivityRecord[];

async function loadActivities(): Promise<Activities> {
  return (await growthApi.listMyActivities(true)).activities;
}

/** Loads the data of the growth page, and returns its actions. Only one action runs at a time. */
export function useGrowthPage() {
  const { t } = useTranslation();
  const toast = useToast();
  const home = useLoaded('home', readGrowthHome);
  const activities = useLoaded('activities', loadActivities);
  const [busy, runAlone] = useOneAtATime();
  const [action, setAction] = useState<GrowthActionToken>();
  const [actionError, setActionError] = useState('');

  const { reload: reloadHome } = home;
  const { reload: reloadActivities } = activities;
  const reload = useCallback(
    () => Promise.all([reloadHome(), reloadActivities()]),
    [reloadHome, reloadActivities],
  );
  const refresh = () => Promise.all([home.refresh(), activities.refresh()]);
  const refreshIfIdle = useEffectEvent(() => void (busy || refresh()));
  // The user may have checked in or recorded something on another device.
  useRevalidation(refresh, { canRefresh: () => !busy });
  // The user may earn points while the page is open, for example through an invited friend.
  const showGrowth = useEffectEvent((growth: GrowthHome) => {
    if (busy) return;
    home.replace(growth);
    void activities.refresh();
  });
  useEffect(() => onGrowthNews((growth) => showGrowth(growth)), []);
  // A campaign may end or start a new cycle while the page is open.
  const nextChange = useMemo(
    () => activities.value && nextCampaignChange(activities.value),
    [activities.value],
  );
  const hasChanged = useIsPast(nextChange);
  useEffect(() => {
    if (hasChanged) refreshIfIdle();
  }, [hasChanged]);

  /** Clear the error of the last action, too, because the user can't check in while there is an error. */
  function retry() {
    setActionError('');
    return reload();
  }

  async function run(token: string, work: () => Promise<void>, onFailure: () => void) {
    await runAlone(async () => {
      setAction(token);
      setActionError('');
      await work().catch(async (failure) => {
        onFailure();
        // The campaign may have ended, or the reward may have expired, so load the current state.
        if (isOutdatedError(failure)) await refresh();
      });
      setAction(undefined);
    });
  }
  const showError = () => setActionError(t('rewardExperience.growthError'));

  const checkIn = () =>
    run(
      checkInAction,
      async () => {
        const { xp_earned: xp } = await growthApi.checkIn();
        home.change((page) => ({ ...page, checked_in_today: true }));
        // The user gets no points if they have already checked in on another device.
        toast(xp > 0 ? t('growth.checkInToast', { xp }) : t('growth.checkedIn'), 'success');
        await reload();
      },
      showError,
    );

  const claimReward = (rewardClaimId: string) =>
    run(
      rewardClaimId,
      async () => {
        const claimed = await growthApi.claimGrowthReward(rewardClaimId);
        home.change((page) => ({
          ...page,
          rewards: page.rewards.map((claim) =>
            claim.reward_claim_id === claimed.reward_claim_id ? claimed : claim,
          ),
        }));
        if (claimed.status === 'granted' || claimed.status === 'fulfilled')
          toast(t('growth.claimToast'), 'success');
      },
      showError,
    );

  const claimBenefit = (grantId: string) =>
    run(
      activityAction(grantId),
      async () => {
        const granted = await growthApi.claimActivityBenefit(grantId);
        if (granted.status === 'failed') throw new Error('The benefit could not be granted');
        activities.change((listed) =>
          listed.map((activity) => ({
            ...activity,
            milestones: activity.milestones.map((milestone) => ({
              ...milestone,
              grants: milestone.grants.map((grant) =>
                grant.grant_id === granted.grant_id ? granted : grant,
              ),
            })),
          })),
        );
        toast(t('activityCenter.claimSuccess'), 'success');
        await reload();
      },
      () => toast(t('activityCenter.claimFailed'), 'error'),
    );

  return {
    home,
    activities,
    action,
    actionError,
    reload,
    retry,
    checkIn,
    claimReward,
    claimBenefit,
  };
}
