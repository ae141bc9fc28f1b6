import { useMemo, useState } from 'react';
import { formatDate } from '#i18n/dates.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { ActivityActions } from './activityActions.ts';
import { ActivityExplorePlan } from './ActivityExplorePlan.tsx';
import { defaultCampaign } from './campaign.ts';
import type { UserActivityRecord } from './records.ts';

interface ActivityCenterProps extends Omit<ActivityActions, 'readOnly'> {
  activities: readonly UserActivityRecord[];
  loading?: boolean;
}

const closed: UserActivityRecord['status'][] = ['paused', 'expired', 'unspecified'];

/** Shows one of the user's campaigns, and lets the user switch to another. */
export function ActivityCenter({ activities, loading = false, ...actions }: ActivityCenterProps) {
  const [chosenId, choose] = useState<string>();
  const chosen = activities.find(({ campaign_id }) => campaign_id === chosenId);
  const campaign = chosen ?? defaultCampaign(activities);
  // Keep showing this campaign after its completion, when `defaultCampaign` may return another one.
  if (campaign && !chosen) choose(campaign.campaign_id);
  const milestones = useMemo(
    () =>
      (campaign?.milestones ?? []).toSorted(
        (one, other) => one.milestone.sequence - other.milestone.sequence,
      ),
    [campaign],
  );
  if (loading || !campaign)
    return (
      // On a phone, fill the screen, so that the content below doesn't jump when the campaign appears.
      <div aria-busy className="max-xl:min-h-dvh">
        <Skeleton className="h-96" />
      </div>
    );
  return (
    <ActivityExplorePlan
      {...actions}
      campaign={campaign}
      activities={activities}
      milestones={milestones}
      readOnly={closed.includes(campaign.status)}
      endDate={campaign.ends_at ? formatDate(campaign.ends_at) : ''}
      onSelect={choose}
    />
  );
}
