/*
 * Keeps the account of each user's points and derives everything else from it: the total is the
 * sum of the entries, and the level follows from the total. Giving points stores entries first,
 * then opens claims for the rewards of the levels reached, and finally stores a message if there
 * is something to tell. Claims move from claimable to granted, either at once or when the user
 * asks. Times come from the growth clock.
 */
import {
  timestampDate,
  timestampFromDate,
  timestampFromMs,
  timestampMs,
} from '@bufbuild/protobuf/wkt';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  type AdminRewardClaim,
  AdminRewardClaimSchema,
} from '#schema/vorlane/growth/v1/admin_reward_claim_pb.ts';
import { GrowthFeedbackSchema } from '#schema/vorlane/growth/v1/feedback_pb.ts';
import {
  GrowthLedgerEntrySchema,
  type GrowthLedgerSource,
} from '#schema/vorlane/growth/v1/ledger_pb.ts';
import { RewardClaimSchema, RewardClaimStatus } from '#schema/vorlane/growth/v1/reward_claim_pb.ts';
import { Collection } from '../core/collection.ts';
import { dayMs } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import type { Store } from '../store.ts';
import { Actions, dayOf } from './actions.ts';
import { dayNumber, growthNow, streakOf } from './days.ts';
import { program } from './program.ts';

/** Points that a user gets for one reason. */
export interface Gift {
  xp: number;
  /**
   * The message to the user shows the source of the first gift in the list.
   */
  source: GrowthLedgerSource;
  taskId?: string;
}

const { CLAIMABLE, GRANTED } = RewardClaimStatus;

/** Stores the points of all users, their claims to the rewards of levels, and messages about new points and rewards. */
export class Ledger {
  readonly entries;
  /**
   * Stored in the administrators' form. Convert claims with asUserSees before sending them to a
   * user.
   */
  readonly claims;
  readonly feedback;
  readonly #actions;

  constructor(private readonly store: Store) {
    const { state } = store;
    this.entries = new Collection(state, 'growth_entry', GrowthLedgerEntrySchema);
    this.claims = new Collection(state, 'growth_claim', AdminRewardClaimSchema);
    this.feedback = new Collection(state, 'growth_feedback', GrowthFeedbackSchema);
    this.#actions = new Actions(store);
  }

  /**
   * Added up from the entries on each call, so there is no separate total that could disagree with
   * them.
   */
  total(uid: number) {
    return this.entries.of(uid).reduce((total, { xpDelta }) => total + Number(xpDelta), 0);
  }

  streak(uid: number) {
    // A set, because the streak depends on which days have a check-in and not on how many there
    // are.
    const days = new Set(this.#actions.of(uid, 'check-in').map(dayOf));
    return streakOf(days, dayNumber(growthNow(this.store)));
  }

  /** Returns the user's level, and the progress towards the next level. */
  progress(uid: number) {
    const totalXp = this.total(uid);
    const levels = program.levels
      .filter(({ active }) => active)
      .toSorted((one, other) => one.level - other.level);
    // This search and the next rely on the sorted order, and on higher levels requiring more
    // points.
    const next = levels.find(({ requiredXp }) => requiredXp > totalXp);
    // If the user has fewer points than even the lowest level requires, that lowest level is still
    // the current one.
    const current = levels.findLast(({ requiredXp }) => requiredXp <= totalXp) ?? levels[0]!;
    const from = Number(current.requiredXp);
    const to = Number(next?.requiredXp ?? 0);
    // With levels at 50 and 150 points, a user with 80 has 70 to go and is at (80 - 50) / (150 -
    // 50), or 30 percent. At the highest level, nothing is left to earn and the progress is 100.
    return {
      current,
      next,
      totalXp: BigInt(totalXp),
      xpToNext: BigInt(next ? to - totalXp : 0),
      progressPercent: next && to > from ? ((totalXp - from) / (to - from)) * 100 : 100,
    };
  }

  level(uid: number) {
    return this.progress(uid).current.level;
  }

  /**
   * Stores the points for an action, creates claims to the rewards of new levels, and stores a message for the user.
   */
  give(uid: number, eventId: string, gifts: Gift[]) {
    // Must be read before the entries are stored, because the level is worked out from them.
    const levelBefore = this.level(uid);
    const { programId, version } = program;
    const createdAt = timestampFromDate(growthNow(this.store));
    const fields = { eventId, programId, programVersion: version, createdAt, userId: BigInt(uid) };
    for (const { xp, ...gift } of gifts) {
      const entryId = `entry-${this.store.state.nextId('growth_entry')}`;
      // The sum is taken again for each gift and includes the one just stored. A user with 30
      // points who gets 10 and 20 has entries with totals of 40 and 60.
      const totalXp = BigInt(this.total(uid) + xp);
      const entry = { ...fields, ...gift, entryId, xpDelta: BigInt(xp), totalXp };
      this.entries.put(uid, entryId, create(GrowthLedgerEntrySchema, entry));
    }
    // Has to follow the loop, so that the level includes the new points.
    const newClaims = this.openGifts(uid);
    const totals = {
      xpEarned: BigInt(gifts.reduce((sum, { xp }) => sum + xp, 0)),
      totalXp: BigInt(this.total(uid)),
      levelBefore,
      levelAfter: this.level(uid),
      newClaims: newClaims.map(asUserSees),
    };
    const source = gifts[0]?.source;
    // Nothing was earned and no reward opened, as with a repeated action, so no message is stored.
    if (source === undefined && newClaims.length === 0)
      return { ...totals, businessEventId: eventId };
    const feedbackId = `feedback-${this.store.state.nextId('growth_feedback')}`;
    const message = { ...totals, feedbackId, createdAt, source, streakDays: this.streak(uid) };
    const feedback = this.feedback.put(uid, feedbackId, create(GrowthFeedbackSchema, message));
    return { ...totals, feedback, businessEventId: eventId };
  }

  /** Creates a claim for each reward that belongs to the user's levels and has no claim yet. Returns the new claims. */
  openGifts(uid: number): AdminRewardClaim[] {
    const { programId, version, levelRewards, rewards } = program;
    const level = this.level(uid);
    const now = growthNow(this.store);
    // Takes all levels up to the current one, so a user who jumps over a level still gets its
    // reward.
    return levelRewards
      .filter((binding) => binding.active && binding.level <= level)
      .toSorted((one, other) => one.displayOrder - other.displayOrder)
      .flatMap((binding) => {
        // The id is the same each time for a user and a binding. This is what makes it possible to
        // call openGifts repeatedly without creating a second claim.
        const id = `claim-${uid}-${binding.bindingId}`;
        const reward = rewards.find((each) => each.rewardId === binding.rewardId);
        if (!reward?.active || this.claims.find(uid, id)) return [];
        // A window of 0 days means no limit, and Infinity carries that through the sum below.
        const days = binding.claimWindowDays || Infinity;
        const windowEnd = now.getTime() + days * dayMs;
        const rewardEnd = reward.claimDeadline ? timestampMs(reward.claimDeadline) : Infinity;
        // The earlier limit wins: a window of 30 days for a reward that ends in 10 leaves 10 days.
        // If neither limit exists, the result is Infinity and the claim gets no deadline.
        const end = Math.min(windowEnd, rewardEnd);
        const claim = create(AdminRewardClaimSchema, {
          rewardClaimId: id,
          reward,
          level: binding.level,
          status: CLAIMABLE,
          claimableAt: timestampFromDate(now),
          claimDeadline: Number.isFinite(end) ? timestampFromMs(end) : undefined,
          userId: BigInt(uid),
          programId,
          programVersion: version,
          rewardVersion: reward.version,
          version: 1n,
        });
        // Rewards that need no claim are stored as granted right away, and so start at version 2.
        return [this.claims.put(uid, id, binding.claimRequired ? claim : this.#granted(claim))];
      });
  }

  /** Claims a reward. If the user has already claimed it, perhaps on another device, returns the existing claim. */
  claim(uid: number, id: string) {
    const claim = this.claims.get(uid, id);
    // Checked before the deadline, so a reward that was granted in time is still returned after
    // the deadline.
    if (claim.status !== CLAIMABLE) return claim;
    const { claimDeadline } = claim;
    // A claim made exactly at the deadline is already too late.
    if (claimDeadline && timestampDate(claimDeadline) <= growthNow(this.store))
      throw new HttpError(409, 'GROWTH_REWARD_EXPIRED', 'The time to claim the reward is over');
    return this.claims.put(uid, id, this.#granted(claim));
  }

  /**
   * Returns a changed copy and stores nothing, so the caller has to put it in the collection.
   */
  #granted(claim: AdminRewardClaim): AdminRewardClaim {
    const grantedAt = timestampFromDate(growthNow(this.store));
    return { ...claim, version: claim.version + 1n, status: GRANTED, grantedAt };
  }
}

/** Returns a claim without the fields that are only for administrators. */
export const asUserSees = (claim: AdminRewardClaim) =>
  fromJson(RewardClaimSchema, toJson(AdminRewardClaimSchema, claim), { lenient: true });
