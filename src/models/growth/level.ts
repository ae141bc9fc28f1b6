import type { GrowthLevel, GrowthLevelProgress } from '#schema/vorlane/growth/v1/level_pb.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** The numbers are the service's own: nothing here calculates with them. */
export const mapGrowthLevel = ({ level, name, requiredXp, description, active }: GrowthLevel) => ({
  level,
  name,
  required_xp: toSafeInteger(requiredXp, 'level XP'),
  description,
  active,
});

/** How far a user has come. There is no next level after the highest. */
export const mapGrowthLevelProgress = (progress: GrowthLevelProgress) => ({
  current: mapGrowthLevel(requirePart(progress.current, 'growth level')),
  next: progress.next && mapGrowthLevel(progress.next),
  total_xp: toSafeInteger(progress.totalXp, 'total XP'),
  xp_to_next: toSafeInteger(progress.xpToNext, 'XP to the next level'),
  progress_percent: progress.progressPercent,
});
