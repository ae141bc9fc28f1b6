import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { retry } from '#base/retry.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { acquireRecordingControl } from '../hold/controlLock.ts';
import type { RecordingControlOwnership } from '../hold/controlLease.ts';
import type { KeptRecording } from '../device/keptRecording.ts';
import { readRetained, type RetainedRecordings } from '../device/readRecordings.ts';
import type { RetainedRecordingChecks } from './abandonedRecording.ts';
import { sendAbandonedStop } from './abandonedStop.ts';
import { conferenceContinuityRecordingIds } from './associations.ts';
import { readRecordingCapabilities } from './capabilities.ts';
import { chooseRetained } from './chooseRetained.ts';
import { type PersonalContinuityCode, PersonalRecordingContinuityError } from './failures.ts';
import {
  beginRecording,
  type OpenedRecording,
  recordingProtocolVersion,
  supportsLiveOnly,
} from './beginRecording.ts';
import { wasLostRecently } from './lostRecently.ts';
import { notifyContinuityRecovery } from './notifyRecovery.ts';
import { takeRecording } from '../takeRecording.ts';
import { noteResumeConnectionFailure } from '../afterPageLoss.ts';
import { endOf, statusOf, wasNeverAttached } from '../lostRecording.ts';

export interface PersonalContinuityOptions extends RetainedRecordingChecks {
  /** Whether to begin a new recording even if an earlier one could be continued. */
  startNew?: boolean;
  /** The earlier recording that the user has chosen to continue. */
  continuedId?: string;
}

const refuse = (code: PersonalContinuityCode, cause?: unknown) =>
  new PersonalRecordingContinuityError(code, cause);

function readAll(ownerId: number): RetainedRecordings {
  try {
    return readRetained(ownerId);
  } catch (failure) {
    throw refuse('metadata_unavailable', failure);
  }
}

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/**
 * Takes control of recordings with damaged records. Throws if another page controls one of them, because that page may
 * be recording.
 */
async function controlDamaged(ids: string[], controls: RecordingControlOwnership[]): Promise<void> {
  for (const id of ids.filter((each) => uuid.test(each))) {
    const control = await acquireRecordingControl(id);
    if (!control) throw refuse('owned_elsewhere');
    controls.push(control);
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

async function readCapabilities(
  candidates: readonly ManagedRecording[],
): Promise<RealtimeRecordingCapabilities> {
  try {
    return await readRecordingCapabilities();
  } catch (failure) {
    if (!navigator.onLine) throw refuse('network_unavailable', failure);
    if (candidates.length === 0) throw refuse('protocol_unavailable', failure);
    if (!isRetryableError(failure)) throw refuse('recovery_failed', failure);
    for (const managed of candidates) noteResumeConnectionFailure(managed);
    const areAbandoned = candidates.every(({ resumeAbandoned }) => resumeAbandoned);
    throw refuse(areAbandoned ? 'protocol_unavailable' : 'recovery_failed', failure);
  }
}

async function choose(
  ownerId: number,
  sampleRate: number,
  unfinished: readonly ManagedRecording[],
  { continuedId, ...checks }: PersonalContinuityOptions,
): Promise<OpenedRecording> {
  const isChosen = ({ id }: ManagedRecording) => id === continuedId;
  const wasInterruptedRecently = (each: ManagedRecording) =>
    each.segment.sampleRate === sampleRate && wasLostRecently(ownerId, each.kept);
  const isWanted = continuedId === undefined ? wasInterruptedRecently : isChosen;
  const candidates = unfinished.filter((each) => isWanted(each) || wasNeverAttached(each.kept));
  const capabilities = await readCapabilities(candidates);
  if (capabilities.protocolVersion !== recordingProtocolVersion)
    throw refuse('protocol_unavailable');

  const earlier = await chooseRetained(
    candidates,
    // If other people can read a recording, continue it only if the user has chosen it.
    async (each) => isWanted(each) && (isChosen(each) || (await checks.isPrivate(each.kept))),
    checks,
  );
  if (!earlier)
    return { managed: await beginRecording(ownerId, sampleRate, capabilities), isRestored: false };
  if (earlier.liveOnly && !supportsLiveOnly(capabilities)) throw refuse('protocol_unavailable');
  const end = endOf(earlier.kept);
  if (end) throw refuse(end);
  if (earlier.segment.sampleRate !== sampleRate) throw refuse('audio_format_changed');
  return { managed: earlier, isRestored: true };
}

/** Releases the recordings that were not chosen, and stops those that this start has failed to continue. */
async function releaseOthers(others: readonly ManagedRecording[]): Promise<void> {
  const abandoned = others.filter(({ resumeAbandoned }) => resumeAbandoned);
  await Promise.all(abandoned.map(sendAbandonedStop));
  for (const managed of others) managed.dispose();
  if (abandoned.length > 0) notifyContinuityRecovery();
}

async function open(
  ownerId: number,
  sampleRate: number,
  options: PersonalContinuityOptions,
): Promise<OpenedRecording> {
  const controls: RecordingControlOwnership[] = [];
  const passedOver: ManagedRecording[] = [];
  let opened: OpenedRecording | undefined;
  try {
    // Take a lock, so that two pages of the same user don't choose a recording at the same time.
    const selection = await acquireRecordingControl(`personal:${ownerId}`);
    if (!selection) throw refuse('owned_elsewhere');
    controls.push(selection);
    const { recordings, damagedIds } = readAll(ownerId);
    await controlDamaged(damagedIds, controls);
    for (const unfinished of options.startNew ? [] : unfinishedOf(ownerId, recordings)) {
      const managed = await takeRecording(ownerId, unfinished);
      // The user is recording in another window, even if that recording is paused.
      if (!managed) throw refuse('owned_elsewhere');
      passedOver.push(managed);
    }
    opened = await choose(ownerId, sampleRate, passedOver, options);
    if (!selection.isOwned()) throw refuse('owned_elsewhere');
    return opened;
  } catch (failure) {
    opened?.managed.dispose();
    if (failure instanceof PersonalRecordingContinuityError) throw failure;
    throw refuse('recovery_failed', failure);
  } finally {
    await releaseOthers(passedOver.filter((managed) => managed !== opened?.managed));
    for (const control of controls) control.release();
  }
}

/** Delays between attempts. A page that was just closed may still control its recording. */
const closingWaitsMs = [100, 200, 400, 800];

/**
 * Returns the recording for a start: the chosen one, one that was interrupted recently, or a new one. Throws if it
 * would not be safe to continue.
 */
export const openPersonalRecordingContinuity = (
  ...start: Parameters<typeof open>
): Promise<OpenedRecording> =>
  retry(
    () => open(...start),
    (failure, attempt) => {
      const { code } = failure as PersonalRecordingContinuityError;
      return code === 'owned_elsewhere' ? closingWaitsMs[attempt] : undefined;
    },
  );
