import type { ProfileGoal } from '../goal.ts';

/** What was being written when a read began. */
export interface GoalWritesSeen {
  revision: number;
  pending: ReadonlySet<string>;
}

/** Remembers which goals this client writes, so that a read which began before does not undo them. */
export function createGoalWrites() {
  let revision = 0;
  const writtenAt = new Map<string, number>();
  const pending = new Set<string>();

  function touch(id: string): void {
    revision += 1;
    writtenAt.set(id, revision);
  }

  return {
    touch,
    isWriting: (id: string): boolean => pending.has(id),
    see: (): GoalWritesSeen => ({ revision, pending: new Set(pending) }),

    /** Gives back what ends the write. */
    begin(id: string): () => void {
      pending.add(id);
      touch(id);
      return () => {
        pending.delete(id);
        touch(id);
      };
    },

    /**
     * Puts what was read over what is held. Goals that were written since the read began stay as they are held, or stay
     * away. A complete read also tells which goals are gone.
     */
    merge(
      seen: GoalWritesSeen,
      read: readonly ProfileGoal[],
      held: readonly ProfileGoal[],
      isComplete: boolean,
    ): ProfileGoal[] {
      const isOurs = ({ goal_id: id }: ProfileGoal) =>
        seen.pending.has(id) || pending.has(id) || (writtenAt.get(id) ?? 0) > seen.revision;
      const merged = new Map<string, ProfileGoal>();
      for (const goal of [...(isComplete ? [] : held), ...read])
        if (!isOurs(goal)) merged.set(goal.goal_id, goal);
      return [...merged.values(), ...held.filter(isOurs)];
    },
  };
}

export type GoalWrites = ReturnType<typeof createGoalWrites>;
