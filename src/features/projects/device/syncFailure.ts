import type { TextKey } from '#texts/keys.ts';

/** Says what the user is told. */
export class SnapshotSyncError extends Error {
  override name = 'SnapshotSyncError';
  constructor(readonly text: TextKey) {
    super(text);
  }
}
