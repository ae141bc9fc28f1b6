import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { GrowthLedgerSource } from '#schema/vorlane/growth/v1/ledger_pb.ts';
import {
  GrowthReferralSchema,
  ReferralSettlementStatus,
  ReferralSourceType,
} from '#schema/vorlane/growth/v1/referral_pb.ts';
import { GrowthRewardRecipient, GrowthTaskKind } from '#schema/vorlane/growth/v1/task_pb.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';
import { accountsOf } from '../signin/accounts.ts';
import type { Store } from '../store.ts';
import { Actions } from './actions.ts';
import { growthNow } from './days.ts';
import { Ledger } from './ledger.ts';
import { program } from './program.ts';
import { isOpen } from './tasks.ts';

/**
 * Returns the code with which the user invites others. People read it aloud, so it contains no characters that look
 * alike.
 */
export const referralCodeOf = (state: State, uid: number) =>
  state
    .sign('referral', `referral ${uid}`)
    .toUpperCase()
    .replaceAll(/[^A-HJ-NP-Z2-9]/g, '')
    .slice(0, 12);

/**
 * Returns the code that guests get with a moment which this user has shared. If a guest registers, the code shows who
 * has invited them.
 */
export const shareReferralOf = (state: State, uid: number) =>
  state.sign('referral', `referral from a share of ${uid}`);

/** Says how a new user has found the service, as the client has sent it. */
type ReferralSource = { case?: string; value?: string };

/** Stores who has invited whom, and gives the points for it. */
export class Referrals {
  /** Referrals, stored under the id of the inviter. */
  readonly collection;
  readonly #actions;
  readonly #ledger;

  constructor(private readonly store: Store) {
    this.collection = new Collection(store.state, 'growth_referral', GrowthReferralSchema);
    this.#actions = new Actions(store);
    this.#ledger = new Ledger(store);
  }

  inviterBy(code: string) {
    const { state } = this.store;
    const wantedCode = code.trim().toUpperCase();
    return accountsOf(state)
      .all()
      .find(({ id }) => referralCodeOf(state, id) === wantedCode)?.id;
  }

  /**
   * Stores who has invited a newly registered user. An unknown code is ignored, so that the registration doesn't fail.
   */
  register(invitee: number, { case: kind, value = '' }: ReferralSource) {
    const { state } = this.store;
    if (kind === 'referralCode') return this.bind(this.inviterBy(value), invitee);
    const isMeant = ({ id }: { id: number }) => shareReferralOf(state, id) === value;
    const inviter = value ? accountsOf(state).all().find(isMeant)?.id : undefined;
    return this.bind(inviter, invitee, ReferralSourceType.SHARE);
  }

  /** Stores a referral, unless somebody else has already invited this user. */
  bind(inviter: number | undefined, invitee: number, sourceType = ReferralSourceType.CODE) {
    const id = `referral-${invitee}`;
    if (inviter === undefined || inviter === invitee || this.collection.ownerOf(id)) return;
    const referral = {
      referralId: id,
      inviterUserId: BigInt(inviter),
      inviteeUserId: BigInt(invitee),
      sourceType,
      boundAt: timestampFromDate(growthNow(this.store)),
      settlementStatus: ReferralSettlementStatus.PENDING,
      version: 1n,
    };
    this.collection.put(inviter, id, create(GrowthReferralSchema, referral));
    this.#actions.note(inviter, 'friend', String(invitee));
  }

  /** Gives the points for a referral to both users. Does nothing if they already have the points. */
  qualify(invitee: number) {
    const id = `referral-${invitee}`;
    const inviter = this.collection.ownerOf(id);
    const referral = inviter && this.collection.find(inviter, id);
    if (!referral || referral.settlementStatus !== ReferralSettlementStatus.PENDING) return;
    const now = growthNow(this.store);
    const tasks = program.tasks.filter(
      (task) => task.kind === GrowthTaskKind.REFERRAL_QUALIFIED && isOpen(task, now),
    );
    const giftsFor = (isMeant: (recipient: GrowthRewardRecipient) => boolean) =>
      tasks.flatMap(({ taskId, xpReward, condition }) => {
        const { recipient } = condition.case === 'referral' ? condition.value : {};
        if (recipient === undefined || !isMeant(recipient)) return [];
        return [{ xp: Number(xpReward), source: GrowthLedgerSource.REFERRAL, taskId }];
      });
    const forInviter = giftsFor((recipient) => recipient === GrowthRewardRecipient.BOTH);
    const forInvitee = giftsFor(() => true);
    const xpOf = (gifts: typeof forInviter) => BigInt(gifts.reduce((all, { xp }) => all + xp, 0));
    this.collection.put(inviter, id, {
      ...referral,
      qualifiedAt: timestampFromDate(now),
      settlementStatus: ReferralSettlementStatus.SETTLED,
      inviterXp: xpOf(forInviter),
      inviteeXp: xpOf(forInvitee),
      version: referral.version + 1n,
    });
    if (forInviter.length > 0) this.#ledger.give(inviter, id, forInviter);
    if (forInvitee.length > 0) this.#ledger.give(invitee, id, forInvitee);
  }

  /** Returns the user's referral code, and the results of their invitations. */
  summary(uid: number, host: string) {
    const referralCode = referralCodeOf(this.store.state, uid);
    const records = this.collection.of(uid);
    return {
      referralCode,
      referralUrl: `http://${host}/invite?referral_code=${referralCode}`,
      registeredCount: records.length,
      qualifiedCount: records.filter(({ qualifiedAt }) => qualifiedAt).length,
      earnedXp: records.reduce((all, { inviterXp }) => all + inviterXp, 0n),
      records,
    };
  }
}
