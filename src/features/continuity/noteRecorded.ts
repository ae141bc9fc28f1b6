import type { ManagedRecording } from './managedRecording.ts';

/** A hidden page stores its live sound up to two seconds late, so a smaller difference than this is normal. */
const liveSoundLagMs = 3000;

/** How old the record of a running recording may be. More frequent writes would cost battery. */
const recordAgeMs = { withSound: 10_000, withoutSound: 2000 };

/** Stores how much has been recorded, so that the clock of the next page can continue. Called every second. */
export function noteRecorded(managed: ManagedRecording, recordedMs: number): void {
  managed.assertActive();
  const { kept } = managed;
  const { cursor, elapsedClockTime = 0 } = kept;
  Object.assign(kept, { recordedMs, recordedAt: Date.now() });
  const age = Math.abs(Date.now() - elapsedClockTime);
  const isCoveredByLiveSound = recordedMs - Number(cursor.mediaEndMs) <= liveSoundLagMs;
  // Without live sound, only the record shows how much was recorded, so `keep` also writes a backup.
  if (!isCoveredByLiveSound && age >= recordAgeMs.withoutSound) managed.keep({ recordedMs });
  else if (age >= recordAgeMs.withSound) managed.save();
}
