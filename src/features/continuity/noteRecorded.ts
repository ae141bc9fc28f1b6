import type { ManagedRecording } from './managedRecording.ts';

/** A hidden page stores its live sound up to two seconds late. */
const liveSoundLagMs = 3000;

/**
 * In milliseconds, how old the record of a running recording may be. The stored live sound tells the next page how far it
 * had come, and to write the record each time as well costs battery.
 */
const recordAge = { withSound: 10_000, withoutSound: 2000 };

/** For the clock of the next page, to be called each second. */
export function noteRecorded(managed: ManagedRecording, recordedMs: number): void {
  managed.assertActive();
  const { kept } = managed;
  const { cursor, elapsedClockTime = 0 } = kept;
  Object.assign(kept, { recordedMs, recordedAt: Date.now() });
  const age = Math.abs(Date.now() - elapsedClockTime);
  const isToldBySound = recordedMs - Number(cursor.mediaEndMs) <= liveSoundLagMs;
  // Of what only the record tells, a killed browser has nothing but the backup.
  if (!isToldBySound && age >= recordAge.withoutSound) managed.keep({ recordedMs });
  else if (age >= recordAge.withSound) managed.save();
}
