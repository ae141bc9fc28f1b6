import type { ActivityBenefitRecord, UserActivityRecord } from './records.ts';

/** Returns the first campaign in which the user can do something now, or else the first of the list. */
export const defaultCampaign = (
  activities: readonly UserActivityRecord[],
): UserActivityRecord | undefined =>
  activities.find(({ status }) => status === 'available' || status === 'in_progress') ??
  activities[0];

/** Returns the next time when a campaign ends or starts a new cycle. */
export const nextCampaignChange = (
  activities: readonly UserActivityRecord[],
  now = Date.now(),
): string | undefined =>
  activities
    .flatMap(({ ends_at = '', next_cycle_at = '' }) => [ends_at, next_cycle_at])
    .filter((time) => Date.parse(time) > now)
    .toSorted()[0];

/** Returns up to three benefits of a campaign. Benefits with the same name count as one. */
export function mainBenefits(
  milestones: UserActivityRecord['milestones'],
): ActivityBenefitRecord[] {
  const benefits = milestones.flatMap(({ milestone }) => milestone.benefits);
  return [...new Map(benefits.map((benefit) => [benefit.name, benefit])).values()].slice(0, 3);
}
