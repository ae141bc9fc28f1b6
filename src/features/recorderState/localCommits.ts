import { useRecorderStore, writeRecorder } from './recorderStore.ts';

/** Stands for the audio of one recording while it is not safe on this device yet. */
export type LocalCommit = symbol;

const open = new Set<LocalCommit>();
const byRecording = new Map<string, LocalCommit>();

const publish = () => writeRecorder({ localCommitPending: open.size > 0 });

export function beginLocalCommit(): LocalCommit {
  const commit = Symbol('recording-local-commit');
  open.add(commit);
  publish();
  return commit;
}

export function endLocalCommit(commit: LocalCommit): void {
  if (!open.delete(commit)) return;
  for (const [localId, linked] of byRecording) if (linked === commit) byRecording.delete(localId);
  publish();
}

const patienceMs = 15_000;

/**
 * Whether all that was recorded is safe on this device, once that is known. Otherwise this page must stay: what the disk
 * has refused waits in its memory.
 */
export function areRecordingsSafe(): Promise<boolean> {
  return new Promise((resolve) => {
    const end = (isSafe: boolean) => {
      clearTimeout(patience);
      forget();
      resolve(isSafe);
    };
    const check = () => {
      const refused = new Set(byRecording.values());
      if ([...open].every((commit) => refused.has(commit))) end(open.size === 0);
    };
    const patience = setTimeout(() => end(false), patienceMs);
    const forget = useRecorderStore.subscribe(check);
    check();
  });
}

/**
 * The disk has refused the audio. It is safe as soon as the recovery store has written this copy after all, or needs it no
 * longer.
 */
export function linkLocalCommitToRecovery(localId: string, commit: LocalCommit): void {
  if (!open.has(commit)) return;
  byRecording.set(localId, commit);
  publish();
}

export function completeRecordingLocalRecoveryGuard(localId: string): void {
  const commit = byRecording.get(localId);
  if (commit) endLocalCommit(commit);
}
