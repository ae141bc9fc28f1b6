import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { readRecordingCapabilities } from './capabilities.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { ManagedRecording } from '../managedRecording.ts';
import { associatedRecordingId, associateRecording, isSameTarget } from './associations.ts';
import { type ConferenceContinuityCode, ConferenceRecordingContinuityError } from './failures.ts';
import {
  newManagedRecording,
  type OpenedRecording,
  recordingProtocolVersion,
  supportsLiveOnly,
} from './newManagedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { takeControl } from '../device/audioPages.ts';
import { retainedRecordings } from '../device/retained.ts';
import { endOf, wasNeverAttached } from '../lostRecording.ts';

/** The data that an earlier page has stored about its recording of a session. */
interface EarlierConferenceRecording {
  ownerId: number;
  target: ConferenceRecordingTarget;
  /** The id of the transcription session. */
  sessionId: string;
  recordingProtocolVersion?: number;
  recordingId?: string;
}

export interface ConferenceContinuityRequest {
  ownerId: number;
  sampleRate: number;
  target: ConferenceRecordingTarget;
  /** The data of an earlier page that has recorded the same session. */
  recovery?: EarlierConferenceRecording;
}

const refuse = (code: ConferenceContinuityCode) => new ConferenceRecordingContinuityError(code);

/**
 * Returns the id of the recording to continue, or undefined if there is none. Throws if the stored data is
 * contradictory.
 */
function recordingIdOf(
  { ownerId, target, recovery }: ConferenceContinuityRequest,
  recordings: readonly ManagedRecording[],
): string | undefined {
  const isRetained = (id?: string) => recordings.some((each) => each.id === id);
  const associated = associatedRecordingId(ownerId, target);
  // A recording that is no longer stored here was finished, so it isn't continued.
  if (!recovery) return isRetained(associated) ? associated : undefined;

  if (recovery.ownerId !== ownerId || !isSameTarget(recovery.target, target))
    throw refuse('identity_mismatch');
  const { recordingId, recordingProtocolVersion: version, sessionId } = recovery;
  const kept = recordingId ?? (version === recordingProtocolVersion ? sessionId : undefined);
  const own = kept ?? (isRetained(sessionId) ? sessionId : undefined);
  if (own && associated && own !== associated) throw refuse('identity_mismatch');
  const id = own ?? associated;
  if (id && !isRetained(id)) throw refuse('credentials_missing');
  return id;
}

/** Whether the service doesn't know the recording yet. */
async function isUnknownToService(managed: ManagedRecording): Promise<boolean> {
  if (!wasNeverAttached(managed.kept)) return false;
  try {
    await refreshSnapshot(managed);
    return false;
  } catch (failure) {
    if (isNotFoundError(failure)) return true;
    throw failure;
  }
}

function assertGoesOn(managed: ManagedRecording): void {
  const end = endOf(managed.kept);
  if (end) throw refuse(end);
}

/**
 * Returns the recording for a conference session. Undefined if an earlier page has recorded the session without a
 * managed recording. Throws if it would not be safe to continue.
 */
export async function openConferenceRecordingContinuity(
  request: ConferenceContinuityRequest,
): Promise<OpenedRecording | undefined> {
  const { ownerId, sampleRate, target, recovery } = request;
  const recordings = retainedRecordings(ownerId, { withEnded: true });
  let managed: ManagedRecording | undefined;
  try {
    const recordingId = recordingIdOf(request, recordings);
    if (recovery && !recordingId) return undefined;

    const capabilities = await readRecordingCapabilities();
    const named = recordings.find(({ id }) => id === recordingId);
    const isUnsupported = named?.liveOnly && !supportsLiveOnly(capabilities);
    if (capabilities.protocolVersion !== recordingProtocolVersion || isUnsupported)
      throw refuse('protocol_unavailable');

    managed = named ?? newManagedRecording(ownerId, sampleRate, capabilities);
    associateRecording(ownerId, target, managed.id);
    assertGoesOn(managed);
    if (!(await takeControl(managed))) throw refuse('owned_elsewhere');
    const isRestored = named !== undefined && !(await isUnknownToService(managed));
    assertGoesOn(managed);
    return { managed, isRestored };
  } catch (failure) {
    managed?.dispose();
    throw failure;
  } finally {
    for (const each of recordings) if (each !== managed) each.dispose();
  }
}
