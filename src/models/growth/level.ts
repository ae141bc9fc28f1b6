import type { GrowthLevel, GrowthLevelProgress } from '#schema/vorlane/growth/v1/level_pb.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';

export const mapGrowthLevel = ({ level, name, requiredXp, description, active }: GrowthLevel) => ({
  level,
  name,
  required_xp: toSafeInteger(requiredXp, 'level XP'),
  description,
  active,
});

/** Reads the level and the points of a user. `next` is undefined at the highest level. */
export const mapGrowthLevelProgress = (progress: GrowthLevelProgress) => ({
  current: mapGrowthLevel(requirePart(progress.current, 'growth level')),
  next: progress.next && mapGrowthLevel(progress.next),
  total_xp: toSafeInteger(progress.totalXp, 'total XP'),
  xp_to_next: toSafeInteger(progress.xpToNext, 'XP to the next level'),
  progress_percent: progress.progressPercent,
});
