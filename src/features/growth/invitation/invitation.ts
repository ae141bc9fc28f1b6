import type { GrowthTaskProgressRecord } from '#models/growth/task.ts';
import type { GrowthHome } from '../home.ts';
import { isTaskInWindow } from '../tasks/openTasks.ts';

/** Returns the tasks in which invitations earn points now. */
export const activeReferralTasks = (
  { tasks }: Pick<GrowthHome, 'tasks'>,
  now = Date.now(),
): GrowthTaskProgressRecord[] =>
  tasks.filter(
    ({ task, status }) =>
      task.kind === 'referral_qualified' &&
      task.active &&
      status !== 'expired' &&
      isTaskInWindow(task, now),
  );

type ReferralCondition = Extract<
  GrowthTaskProgressRecord['task']['condition'],
  { kind: 'referral' }
>;

/** Returns the reward for an invitation if one sentence can describe it, otherwise undefined. */
export function singleReferralOffer(
  tasks: readonly GrowthTaskProgressRecord[],
): (Pick<ReferralCondition, 'recipient' | 'trigger'> & { xp: number }) | undefined {
  const [only, ...others] = tasks;
  if (!only || others.length > 0) return undefined;
  const { condition, target_count, tiers, xp_reward: xp } = only.task;
  if (condition.kind !== 'referral' || target_count !== 1 || tiers.length > 0 || xp <= 0)
    return undefined;
  return { xp, recipient: condition.recipient, trigger: condition.trigger };
}

/** Builds the link with which the user invites a friend. The code identifies the user. */
export function buildReferralUrl(referralUrl: string, origin: string, code = ''): string {
  if (!referralUrl.trim()) throw new Error('Missing referral URL');
  const url = new URL(referralUrl.trim(), origin);
  const isWebPage = url.protocol === 'http:' || url.protocol === 'https:';
  if (!isWebPage || url.username || url.password) throw new Error('Invalid referral URL');
  if (code.trim()) url.searchParams.set('referral_code', code.trim());
  return url.href;
}
