import type { KeptRecording } from '../device/keptRecording.ts';
import { readRetained, type RetainedRecordings } from '../device/readRecordings.ts';
import type { RecordingControlOwnership } from '../hold/controlLease.ts';
import { acquireRecordingControl } from '../hold/controlLock.ts';
import { statusOf } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { takeRecording } from '../takeRecording.ts';
import { conferenceContinuityRecordingIds } from './associations.ts';
import { PersonalRecordingContinuityError } from './failures.ts';

/** What earlier pages of a user have left on this device, while only this page may choose from it. */
interface EarlierRecordings {
  /** The recordings that could be continued, newest first. The caller disposes of them. */
  unfinished: ManagedRecording[];
  /** Whether this page is still the only one that may choose. */
  isLocked: () => boolean;
  /** Lets other pages choose again. */
  unlock: () => void;
}

const recordedElsewhere = () => new PersonalRecordingContinuityError('owned_elsewhere');

/** Takes a lock. Throws if another page has it, because the user may be recording there. */
async function lock(key: string): Promise<RecordingControlOwnership> {
  const control = await acquireRecordingControl(key);
  if (!control) throw recordedElsewhere();
  return control;
}

function readAll(ownerId: number): RetainedRecordings {
  try {
    return readRetained(ownerId);
  } catch (failure) {
    throw new PersonalRecordingContinuityError('metadata_unavailable', failure);
  }
}

/** Returns the recordings that could be continued, newest first. Recordings for conferences are left out. */
function unfinishedOf(ownerId: number, recordings: readonly KeptRecording[]): KeptRecording[] {
  let conferences: Set<string>;
  try {
    conferences = conferenceContinuityRecordingIds(ownerId);
  } catch {
    return [];
  }
  const canContinue = (each: KeptRecording) =>
    !conferences.has(each.id) &&
    !each.recoveryOnly &&
    ['continuable', 'unconfirmed'].includes(statusOf(each));
  return recordings.filter(canContinue).toSorted((one, other) => other.startedAt - one.startedAt);
}

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/**
 * Takes the locks of all earlier recordings of a user. With `startNew`, only checks that no other page may be recording.
 * Throws if another page has one of the locks.
 */
export async function lockEarlierRecordings(
  ownerId: number,
  startNew = false,
): Promise<EarlierRecordings> {
  // This lock keeps two pages of the same user from choosing a recording at the same time.
  const selection = await lock(`personal:${ownerId}`);
  const locks = [selection];
  const unfinished: ManagedRecording[] = [];
  const unlock = () => {
    for (const each of locks) each.release();
  };
  try {
    const { recordings, damagedIds } = readAll(ownerId);
    // A damaged record doesn't tell whether its recording is running, but its lock does.
    for (const id of damagedIds) if (uuid.test(id)) locks.push(await lock(id));
    for (const recording of startNew ? [] : unfinishedOf(ownerId, recordings)) {
      const managed = await takeRecording(ownerId, recording);
      // The user is recording in another window, even if that recording is paused.
      if (!managed) throw recordedElsewhere();
      unfinished.push(managed);
    }
    return { unfinished, isLocked: () => selection.isOwned(), unlock };
  } catch (failure) {
    for (const managed of unfinished) managed.dispose();
    unlock();
    throw failure;
  }
}
