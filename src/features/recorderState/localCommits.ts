import { useRecorderStore, writeRecorder } from './recorderStore.ts';

/** Identifies a recording whose sound is not yet stored safely on this device. */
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
 * Returns whether all recorded sound is stored on this device. If not, the page must stay open, because the rest is
 * only in its memory.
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
 * Links a recording that could not be written to the disk with its copy in memory, which the upload still tries to
 * store.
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
