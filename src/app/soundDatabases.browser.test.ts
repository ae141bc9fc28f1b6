/*
 * Opens the databases through the features that own them, then compares the versions that the
 * browser reports with fixed numbers.
 */
import { expect, test } from 'vitest';
import { connected } from '#features/continuity/device/continuityDatabase.ts';
import { allReplayManifests } from '#features/organizer/replayUpload/stagedReplays.ts';
import { readCheckpoint } from '#features/realtime/checkpoints/checkpointDatabase.ts';
import { storedFiles } from '#features/upload/copies/fileDatabase.ts';
import { holdsPieces } from '#features/upload/copies/piecesDatabase.ts';

test('keeps the versions of databases with sound, because a higher version would disconnect windows that still record', async () => {
  // The results don't matter. The calls are made because `indexedDB.databases()` lists only
  // databases that exist, and a fresh browser profile has none.
  await Promise.all([
    holdsPieces('none'),
    storedFiles.get('none'),
    connected(async () => {}),
    readCheckpoint('none'),
    allReplayManifests(),
  ]);
  const databases = await indexedDB.databases();
  // `toMatchObject` tolerates further databases, so only the listed names are pinned.
  expect(Object.fromEntries(databases.map(({ name, version }) => [name, version]))).toMatchObject({
    'vorlane-recording-segments': 1,
    'vorlane-recording-recovery': 3,
    'vorlane-recording-continuity': 3,
    'vorlane-conference-realtime-recovery': 1,
    'vorlane-conference-replay-v1': 1,
  });
});
