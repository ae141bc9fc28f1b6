/*
 * Connects the data and actions of `useGrowthPage` to the layout. Campaigns and `home` load
 * separately, so a failure of one doesn't hide the other: a failed `home` is reported through the
 * layout, and failed campaigns through the slot or the notice.
 */
import { useTranslation } from '#i18n/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { ActivityCenter } from './activities/ActivityCenter.tsx';
import { GrowthExplorationLayout } from './GrowthExplorationLayout.tsx';
import { useGrowthPage } from './useGrowthPage.ts';

/** Shows the user's level, points, rewards and campaigns. */
export default function GrowthPage() {
  const { t } = useTranslation();
  const page = useGrowthPage();
  const { home, activities, action, actionError, reload, retry, checkIn } = page;
  const campaigns = activities.value;
  // False both while the campaigns are undefined and when the list is empty.
  const hasCampaigns = campaigns !== undefined && campaigns.length > 0;
  const activitiesFailed = activities.error !== undefined;

  // The first match wins: a failed action, then `home`, then the campaigns. A campaign failure
  // counts here just when older campaigns are still on screen, since `activitySlot` shows it
  // otherwise.
  function errorText(): string {
    if (actionError) return actionError;
    if (home.error !== undefined) return t('rewardExperience.growthError');
    return activitiesFailed && hasCampaigns ? t('activityCenter.loadFailed') : '';
  }

  // Undefined, for an empty list, gives the invitation the full width. A list that hasn't arrived
  // yet shows as loading instead.
  function activitySlot() {
    if (activitiesFailed && !hasCampaigns)
      return (
        <LoadFailedView
          message={t('activityCenter.eyebrow')}
          cause={activities.error}
          onRetry={reload}
        />
      );
    if (campaigns && !hasCampaigns) return undefined;
    return (
      <ActivityCenter
        activities={campaigns ?? []}
        loading={campaigns === undefined}
        checkedIn={home.value?.checked_in_today ?? false}
        action={action}
        onCheckIn={() => void checkIn()}
        onClaim={(grantId) => void page.claimBenefit(grantId)}
      />
    );
  }

  return (
    <GrowthExplorationLayout
      home={home.value}
      error={errorText()}
      cause={home.error}
      refreshing={home.loading || activities.loading}
      action={action}
      rewardSlot={activitySlot()}
      onRefresh={reload}
      onRetry={retry}
      onCheckIn={() => void checkIn()}
      onClaim={(rewardClaimId) => void page.claimReward(rewardClaimId)}
    />
  );
}
