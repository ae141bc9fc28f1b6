/*
 * Turns the reply with the growth home into the plain record that the growth page, the news and
 * the reward lists share. Required parts are checked before the lists are mapped, so an incomplete
 * reply throws instead of giving half a record. The lists then go item by item through the shared
 * mappers.
 */
import { type GrowthLedgerEntryRecord, mapGrowthLedgerEntry } from '#models/growth/ledgerEntry.ts';
import { mapGrowthLevel, mapGrowthLevelProgress } from '#models/growth/level.ts';
import { mapLevelRewardBinding } from '#models/growth/levelReward.ts';
import { mapGrowthReferral } from '#models/growth/referral.ts';
import { mapPublicGrowthReward, mapRewardClaim } from '#models/growth/rewardClaim.ts';
import { mapGrowthTaskProgress } from '#models/growth/task.ts';
import type { GetGrowthHomeResponse } from '#schema/vorlane/growth/v1/home_pb.ts';
import type { GrowthReferralSummary } from '#schema/vorlane/growth/v1/referral_pb.ts';
import { requirePart, toSafeInteger } from '#transport/calls/replyChecks.ts';

/**
 * The counts of friends are copied as they are, while the points pass through `toSafeInteger` with
 * a label of their own.
 */
const mapReferralSummary = (summary: GrowthReferralSummary) => ({
  referral_code: summary.referralCode,
  referral_url: summary.referralUrl,
  registered_count: summary.registeredCount,
  qualified_count: summary.qualifiedCount,
  earned_xp: toSafeInteger(summary.earnedXp, 'referral XP'),
  records: summary.records.map(mapGrowthReferral),
  app_download_confirmation_available: summary.appDownloadConfirmationAvailable,
});

/** Converts the growth home: the user's level, points, tasks, rewards and invitations. */
export function mapGrowthHome({ home: snapshot }: GetGrowthHomeResponse) {
  const home = requirePart(snapshot, 'growth home');
  // The label is that of the home itself, so a missing referral part also reads "growth home is
  // required".
  const referral = requirePart(home.referral, 'growth home');
  return {
    program_id: home.programId,
    program_version: toSafeInteger(home.programVersion, 'program version'),
    level: mapGrowthLevelProgress(requirePart(home.level, 'growth level')),
    streak_days: home.streakDays,
    checked_in_today: home.checkedInToday,
    levels: home.levels.map(mapGrowthLevel),
    reward_catalog: home.rewardCatalog.map(mapPublicGrowthReward),
    level_rewards: home.levelRewards.map(mapLevelRewardBinding),
    tasks: home.tasks.map(mapGrowthTaskProgress),
    rewards: home.rewards.map(mapRewardClaim),
    recent_ledger: home.recentLedger.map(mapGrowthLedgerEntry) as GrowthLedgerEntryRecord[],
    referral: mapReferralSummary(referral),
  };
}

/**
 * Derived from the mapper, so renaming a field there causes a type error where the old name is
 * used, for example in the `Pick` of `feedbackRewards`.
 */
export type GrowthHome = ReturnType<typeof mapGrowthHome>;
