import type { ActivityBenefitRecord, UserActivityRecord } from './records.ts';

/** The first one that the user can do something in, else the first. */
export const defaultCampaign = (
  activities: readonly UserActivityRecord[],
): UserActivityRecord | undefined =>
  activities.find(({ status }) => status === 'available' || status === 'in_progress') ??
  activities[0];

/** When the next campaign ends or begins anew. */
export const nextTurn = (
  activities: readonly UserActivityRecord[],
  now = Date.now(),
): string | undefined =>
  activities
    .flatMap(({ ends_at = '', next_cycle_at = '' }) => [ends_at, next_cycle_at])
    .filter((time) => Date.parse(time) > now)
    .toSorted()[0];

/** Three of the things that a campaign gives. What bears the same name is shown once. */
export function mainBenefits(
  milestones: UserActivityRecord['milestones'],
): ActivityBenefitRecord[] {
  const benefits = milestones.flatMap(({ milestone }) => milestone.benefits);
  return [...new Map(benefits.map((benefit) => [benefit.name, benefit])).values()].slice(0, 3);
}
