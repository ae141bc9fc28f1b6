import { useRecorderStore, writeRecorder } from './recorderStore.ts';

/** Identifies a recording whose sound is not yet stored safely on this device. */
export type LocalCommit = symbol;

/**
 * The recordings whose sound is still being written to the disk. If the disk has refused the sound, the value is the id
 * of its copy in memory, which the upload still tries to store.
 */
const openCommits = new Map<LocalCommit, string | undefined>();

const publish = () => writeRecorder({ localCommitPending: openCommits.size > 0 });

export function beginLocalCommit(): LocalCommit {
  const commit = Symbol('recording-local-commit');
  openCommits.set(commit, undefined);
  publish();
  return commit;
}

export function endLocalCommit(commit: LocalCommit): void {
  if (openCommits.delete(commit)) publish();
}

/** Notes that the disk has refused the sound of a recording, so that it is only in memory. */
export function linkLocalCommitToRecovery(localId: string, commit: LocalCommit): void {
  if (!openCommits.has(commit)) return;
  openCommits.set(commit, localId);
  publish();
}

/** Called when the sound that the disk had refused is safe, or deleted. */
export function completeRecordingLocalRecoveryGuard(localId: string): void {
  for (const [commit, idInMemory] of openCommits)
    if (idInMemory === localId) endLocalCommit(commit);
}

const patienceMs = 15_000;

/**
 * Waits until no sound is being written, and returns whether all of it is stored on this device. If not, the page must
 * stay open, because the rest is only in its memory.
 */
export function areRecordingsSafe(): Promise<boolean> {
  return new Promise((resolve) => {
    const end = (areSafe: boolean) => {
      clearTimeout(patience);
      unsubscribe();
      resolve(areSafe);
    };
    const check = () => {
      const isWriting = [...openCommits.values()].includes(undefined);
      if (!isWriting) end(openCommits.size === 0);
    };
    const patience = setTimeout(() => end(false), patienceMs);
    const unsubscribe = useRecorderStore.subscribe(check);
    check();
  });
}
