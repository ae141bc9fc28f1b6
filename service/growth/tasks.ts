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
import { currentProgram } from './programs.ts';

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

const sum = (numbers: number[]) => numbers.reduce((total, each) => total + each, 0);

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
    return currentProgram(this.store)
      .tasks.filter(({ active }) => active)
      .map((task) => this.#progressOf(uid, task).progress);
  }

  /** Returns the points that the user has earned and not received yet. */
  due(uid: number): Gift[] {
    const now = growthNow(this.store);
    const level = this.#ledger.level(uid);
    return currentProgram(this.store).tasks.flatMap((task) => {
      // `Referrals.qualify` gives the points for invitations, because both users get some.
      const isMeant = task.kind !== GrowthTaskKind.REFERRAL_QUALIFIED && task.minLevel <= level;
      const { due } = this.#progressOf(uid, task);
      if (!isMeant || due <= 0 || !isOpen(task, now)) return [];
      return [{ xp: due, source: GrowthLedgerSource.TASK, taskId: task.taskId }];
    });
  }

  #progressOf(uid: number, task: GrowthTask) {
    const now = growthNow(this.store);
    const today = dayNumber(now);
    const isDaily = task.period === GrowthTaskPeriod.DAILY;
    const tiers = task.tiers.length > 0 ? task.tiers : [task];
    const target = Math.max(...tiers.map(({ targetCount }) => targetCount));

    const done = this.#actions.of(uid).filter((action) => counts(task, action));
    const inPeriod = done.filter((action) => !isDaily || dayOf(action) === today).length;
    const most = task.condition.case === 'externalShare' ? task.condition.value.maxCount : 0;
    const isStreak = task.kind === GrowthTaskKind.STREAK_ACTIVE;
    const count = isStreak ? this.#ledger.streak(uid) : Math.min(inPeriod, most || Infinity);

    const taskEntries = this.#ledger.entries.of(uid).filter(({ taskId }) => taskId === task.taskId);
    const givenToday = taskEntries.filter(
      ({ createdAt }) => dayNumber(timestampDate(createdAt!)) === today,
    );
    const xpOf = (entries: typeof taskEntries) =>
      sum(entries.map(({ xpDelta }) => Number(xpDelta)));
    const earned = xpOf(isDaily ? givenToday : taskEntries);
    const cap = Number(task.dailyXpCap);
    const room = cap > 0 ? cap - xpOf(givenToday) : Infinity;
    const reached = tiers.filter(({ targetCount }) => targetCount <= count);
    const worth = sum(reached.map(({ xpReward }) => Number(xpReward)));

    const isOver = task.endAt !== undefined && timestampDate(task.endAt) <= now;
    // A streak that was once long enough stays completed after the user has broken it.
    const all = sum(tiers.map(({ xpReward }) => Number(xpReward)));
    const isReached = count >= target || (isStreak && all > 0 && earned >= all);
    const isDone = isReached && task.kind !== GrowthTaskKind.REFERRAL_QUALIFIED;
    const { COMPLETED, EXPIRED, IN_PROGRESS } = GrowthTaskStatus;
    const status = isOver ? EXPIRED : IN_PROGRESS;
    return {
      due: Math.min(worth - earned, room),
      progress: {
        task,
        periodStartAt: isDaily ? timestampFromDate(startOfDay(today)) : undefined,
        periodEndAt: isDaily ? timestampFromDate(startOfDay(today + 1)) : undefined,
        currentCount: count,
        targetCount: target,
        earnedXp: BigInt(earned),
        status: isDone ? COMPLETED : status,
        capped: room <= 0,
      },
    };
  }
}
