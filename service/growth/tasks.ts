import { timestampDate, timestampFromDate } from '@bufbuild/protobuf/wkt';
import { GrowthLedgerSource } from '#schema/vorlane/growth/v1/ledger_pb.ts';
import {
  type GrowthTask,
  GrowthTaskKind,
  GrowthTaskPeriod,
  GrowthTaskStatus,
} from '#schema/vorlane/growth/v1/task_pb.ts';
import type { Store } from '../store.ts';
import { type CountedAction, Actions, dayOf } from './actions.ts';
import { dayNumber, growthNow, startOfDay } from './days.ts';
import { type Gift, Ledger } from './ledger.ts';
import { program } from './program.ts';

const kinds: Partial<Record<GrowthTaskKind, CountedAction['kind']>> = {
  [GrowthTaskKind.DAILY_CHECK_IN]: 'check-in',
  [GrowthTaskKind.VALID_MOMENT]: 'moment',
  [GrowthTaskKind.EXTERNAL_SHARE]: 'share',
  [GrowthTaskKind.REFERRAL_QUALIFIED]: 'friend',
};

/** Whether the action counts for the task. A note never counts as a recording. */
function counts({ kind, condition }: GrowthTask, action: CountedAction) {
  if (action.kind !== kinds[kind]) return false;
  if (condition.case === 'validMoment')
    return action.form !== 'note' && (action.seconds ?? 0) >= condition.value.minDurationSeconds;
  if (condition.case !== 'externalShare') return true;
  return ['', 'any', action.channel].includes(condition.value.channel);
}

/** Whether users can earn points with the task now. */
export const isOpen = ({ active, startAt, endAt }: GrowthTask, now: Date) =>
  active && !(startAt && timestampDate(startAt) > now) && !(endAt && timestampDate(endAt) <= now);

const sum = (numbers: (number | bigint)[]) =>
  numbers.reduce<number>((total, each) => total + Number(each), 0);

/** Returns the steps of a task, each with its number of actions and its points. */
const tiersOf = (task: GrowthTask) => (task.tiers.length > 0 ? task.tiers : [task]);

const targetOf = (task: GrowthTask) =>
  Math.max(...tiersOf(task).map(({ targetCount }) => targetCount));

/** Returns the points for doing a task this many times. */
const xpFor = (task: GrowthTask, count: number) =>
  sum(tiersOf(task).flatMap((tier) => (tier.targetCount <= count ? tier.xpReward : [])));

const dailyCapOf = ({ dailyXpCap }: GrowthTask) => (dailyXpCap > 0 ? Number(dailyXpCap) : Infinity);

/** Returns the status of a task that was done `count` times, and for which the user has received `xp` points. */
function statusOf(task: GrowthTask, count: number, xp: number, now: Date): GrowthTaskStatus {
  const { COMPLETED, EXPIRED, IN_PROGRESS } = GrowthTaskStatus;
  const fullXp = xpFor(task, Infinity);
  // A streak that was once long enough stays completed after the user has broken it.
  const wasLongEnough = task.kind === GrowthTaskKind.STREAK_ACTIVE && fullXp > 0 && xp >= fullXp;
  const isReached = count >= targetOf(task) || wasLongEnough;
  // Every further friend earns points again, so the task of inviting friends is never completed.
  if (isReached && task.kind !== GrowthTaskKind.REFERRAL_QUALIFIED) return COMPLETED;
  return task.endAt && timestampDate(task.endAt) <= now ? EXPIRED : IN_PROGRESS;
}

/** Calculates the users' progress in the growth programme's tasks, and the points for it. */
export class Tasks {
  readonly #actions;
  readonly #ledger;

  constructor(private readonly store: Store) {
    this.#actions = new Actions(store);
    this.#ledger = new Ledger(store);
  }

  /** Returns the user's progress in each task. */
  progress(uid: number) {
    return program.tasks.filter(({ active }) => active).map((task) => this.#progressOf(uid, task));
  }

  /** Returns the points that the user has earned and not received yet. */
  due(uid: number): Gift[] {
    const now = growthNow(this.store);
    const level = this.#ledger.level(uid);
    return program.tasks.flatMap((task) => {
      // `Referrals.qualify` gives the points for invitations, because both users get some.
      const isMeant = task.kind !== GrowthTaskKind.REFERRAL_QUALIFIED && task.minLevel <= level;
      if (!isMeant || !isOpen(task, now)) return [];
      const received = this.#receivedXp(uid, task);
      const earnedXp = xpFor(task, this.#countOf(uid, task));
      const xp = Math.min(earnedXp - received.inPeriod, dailyCapOf(task) - received.today);
      return xp > 0 ? [{ xp, source: GrowthLedgerSource.TASK, taskId: task.taskId }] : [];
    });
  }

  #progressOf(uid: number, task: GrowthTask) {
    const now = growthNow(this.store);
    const today = dayNumber(now);
    const isDaily = task.period === GrowthTaskPeriod.DAILY;
    const count = this.#countOf(uid, task);
    const received = this.#receivedXp(uid, task);
    return {
      task,
      periodStartAt: isDaily ? timestampFromDate(startOfDay(today)) : undefined,
      periodEndAt: isDaily ? timestampFromDate(startOfDay(today + 1)) : undefined,
      currentCount: count,
      targetCount: targetOf(task),
      earnedXp: BigInt(received.inPeriod),
      status: statusOf(task, count, received.inPeriod, now),
      capped: received.today >= dailyCapOf(task),
    };
  }

  /** Returns how often the user has done a task in its current period. */
  #countOf(uid: number, task: GrowthTask) {
    if (task.kind === GrowthTaskKind.STREAK_ACTIVE) return this.#ledger.streak(uid);
    const today = dayNumber(growthNow(this.store));
    const isInPeriod = (action: CountedAction) =>
      task.period !== GrowthTaskPeriod.DAILY || dayOf(action) === today;
    const done = this.#actions
      .of(uid)
      .filter((action) => counts(task, action) && isInPeriod(action));
    const most = task.condition.case === 'externalShare' ? task.condition.value.maxCount : 0;
    return Math.min(done.length, most || Infinity);
  }

  /** Returns the points that the user has received for a task, today and in its current period. */
  #receivedXp(uid: number, task: GrowthTask) {
    const today = dayNumber(growthNow(this.store));
    const entries = this.#ledger.entries.of(uid).filter(({ taskId }) => taskId === task.taskId);
    const entriesToday = entries.filter(
      ({ createdAt }) => dayNumber(timestampDate(createdAt!)) === today,
    );
    const xpOf = (given: typeof entries) => sum(given.map(({ xpDelta }) => xpDelta));
    const isDaily = task.period === GrowthTaskPeriod.DAILY;
    return { today: xpOf(entriesToday), inPeriod: xpOf(isDaily ? entriesToday : entries) };
  }
}
