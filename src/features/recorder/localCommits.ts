import { showLocalCommits } from './changes.ts';
import { useRecorderStore } from './recorderStore.ts';

/** Stands for the audio of one recording while it is not safe on this device yet. */
export type LocalCommit = symbol;

const open = new Set<LocalCommit>();
const byRecovery = new Map<string, LocalCommit>();

const publish = () => showLocalCommits(open.size > 0);

export function beginLocalCommit(): LocalCommit {
  const commit = Symbol('recording-local-commit');
  open.add(commit);
  publish();
  return commit;
}

export function endLocalCommit(commit: LocalCommit): void {
  if (!open.delete(commit)) return;
  for (const [recoveryId, linked] of byRecovery)
    if (linked === commit) byRecovery.delete(recoveryId);
  publish();
}

const patienceMs = 15_000;

/** Settles when all that was recorded is safe on this device. Where that does not succeed, nobody waits for long. */
export function untilRecordingsAreSafe(): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(patience);
      forget();
      resolve();
    };
    const patience = setTimeout(end, patienceMs);
    const forget = useRecorderStore.subscribe(({ localCommitPending }) => {
      if (!localCommitPending) end();
    });
    if (!useRecorderStore.getState().localCommitPending) end();
  });
}

/** The audio is safe as soon as the recovery store has written this copy, or needs it no longer. */
export function linkLocalCommitToRecovery(recoveryId: string, commit: LocalCommit): void {
  if (open.has(commit)) byRecovery.set(recoveryId, commit);
}

export function completeRecordingLocalRecoveryGuard(recoveryId: string): void {
  const commit = byRecovery.get(recoveryId);
  if (commit) endLocalCommit(commit);
}
