import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import { readRecording } from '../device/readRecordings.ts';
import { endOf, isLiveOnly, wasNeverAttached } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { takeRecording } from '../takeRecording.ts';
import { associatedRecordingId, associateRecording, isSameTarget } from './associations.ts';
import {
  beginRecording,
  type OpenedRecording,
  recordingProtocolVersion,
  supportsLiveOnly,
} from './beginRecording.ts';
import { readRecordingCapabilities } from './capabilities.ts';
import { type ConferenceContinuityCode, ConferenceRecordingContinuityError } from './failures.ts';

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

const isRetained = (ownerId: number, id: string): boolean =>
  readRecording(ownerId, id) !== undefined;

/** Returns the managed recording of an earlier page. Undefined if that page has recorded without one. */
function managedRecordingIdOf(earlier: EarlierConferenceRecording): string | undefined {
  const { ownerId, recordingId, recordingProtocolVersion: version, sessionId } = earlier;
  if (recordingId) return recordingId;
  // Older versions stored no id. The id of a managed recording is also the id of its session.
  const isManaged = version === recordingProtocolVersion || isRetained(ownerId, sessionId);
  return isManaged ? sessionId : undefined;
}

/**
 * Returns the id of the recording to continue, or undefined if there is none. Throws if the stored data is
 * contradictory.
 */
function recordingIdOf({
  ownerId,
  target,
  recovery,
}: ConferenceContinuityRequest): string | undefined {
  const associated = associatedRecordingId(ownerId, target);
  // A recording that is no longer stored here was finished, so it isn't continued.
  if (!recovery) return associated && isRetained(ownerId, associated) ? associated : undefined;

  if (recovery.ownerId !== ownerId || !isSameTarget(recovery.target, target))
    throw refuse('identity_mismatch');
  const own = managedRecordingIdOf(recovery);
  if (own && associated && own !== associated) throw refuse('identity_mismatch');
  const id = own ?? associated;
  if (id && !isRetained(ownerId, id)) throw refuse('credentials_missing');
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

function assertGoesOn(recording: KeptRecording): void {
  const end = endOf(recording);
  if (end) throw refuse(end);
}

/** Begins a new recording for a session. */
async function begin(
  { ownerId, sampleRate, target }: ConferenceContinuityRequest,
  capabilities: RealtimeRecordingCapabilities,
): Promise<OpenedRecording> {
  const managed = await beginRecording(ownerId, sampleRate, capabilities);
  try {
    associateRecording(ownerId, target, managed.id);
    return { managed, isRestored: false };
  } catch (failure) {
    managed.dispose();
    throw failure;
  }
}

/** Continues an earlier recording of a session. Returns undefined if another page has deleted it. */
async function goOn(
  { ownerId, target }: ConferenceContinuityRequest,
  earlier: KeptRecording,
): Promise<OpenedRecording | undefined> {
  // Link the recording to the session first, so that the session receives its moment even if it has ended.
  associateRecording(ownerId, target, earlier.id);
  assertGoesOn(earlier);
  const managed = await takeRecording(ownerId, earlier);
  if (!managed) {
    if (readRecording(ownerId, earlier.id)) throw refuse('owned_elsewhere');
    return undefined;
  }
  try {
    const isRestored = !(await isUnknownToService(managed));
    assertGoesOn(managed.kept);
    return { managed, isRestored };
  } catch (failure) {
    managed.dispose();
    throw failure;
  }
}

/**
 * Returns the recording for a conference session. Undefined if an earlier page has recorded the session without a
 * managed recording. Throws if it would not be safe to continue.
 */
export async function openConferenceRecordingContinuity(
  request: ConferenceContinuityRequest,
): Promise<OpenedRecording | undefined> {
  const recordingId = recordingIdOf(request);
  if (request.recovery && !recordingId) return undefined;
  const earlier = recordingId ? readRecording(request.ownerId, recordingId) : undefined;

  const capabilities = await readRecordingCapabilities();
  const isUnsupported = earlier && isLiveOnly(earlier) && !supportsLiveOnly(capabilities);
  if (capabilities.protocolVersion !== recordingProtocolVersion || isUnsupported)
    throw refuse('protocol_unavailable');
  if (!earlier) return begin(request, capabilities);
  return (await goOn(request, earlier)) ?? openConferenceRecordingContinuity(request);
}
