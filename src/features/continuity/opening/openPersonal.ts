import { retry } from '#base/retry.ts';
import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { noteResumeConnectionFailure } from '../afterPageLoss.ts';
import { endOf, wasNeverAttached } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import type { EarlierRecordingChecks } from './abandonedRecording.ts';
import { sendAbandonedStop } from './abandonedStop.ts';
import {
  beginRecording,
  type OpenedRecording,
  recordingProtocolVersion,
  supportsLiveOnly,
} from './beginRecording.ts';
import { readRecordingCapabilities } from './capabilities.ts';
import { askAhead, chooseEarlier } from './chooseEarlier.ts';
import { type PersonalContinuityCode, PersonalRecordingContinuityError } from './failures.ts';
import { lockEarlierRecordings } from './lockEarlier.ts';
import { wasLostRecently } from './lostRecently.ts';
import { notifyContinuityRecovery } from './notifyRecovery.ts';

export interface PersonalContinuityOptions extends EarlierRecordingChecks {
  /** Whether to begin a new recording even if an earlier one could be continued. */
  startNew?: boolean;
  /** The earlier recording that the user has chosen to continue. */
  continuedId?: string;
}

const refuse = (code: PersonalContinuityCode, cause?: unknown) =>
  new PersonalRecordingContinuityError(code, cause);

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

/** Continues the recording that the user has chosen, or one that was interrupted recently. Otherwise begins a new one. */
async function choose(
  ownerId: number,
  sampleRate: number,
  unfinished: readonly ManagedRecording[],
  { continuedId, ...checks }: PersonalContinuityOptions,
): Promise<OpenedRecording> {
  const isWanted = ({ id, segment, kept }: ManagedRecording): boolean =>
    continuedId === undefined
      ? segment.sampleRate === sampleRate && wasLostRecently(ownerId, kept)
      : id === continuedId;
  // Also examine recordings that may never have reached the service, so that these are archived.
  const candidates = unfinished.filter((each) => isWanted(each) || wasNeverAttached(each.kept));
  const asked = candidates.map((each) => askAhead(each, checks));
  const capabilities = await readCapabilities(candidates);
  if (capabilities.protocolVersion !== recordingProtocolVersion)
    throw refuse('protocol_unavailable');

  // If other people can read a recording, continue it only if the user has chosen it.
  const mayContinue = async (each: ManagedRecording) =>
    isWanted(each) && (continuedId !== undefined || (await checks.isPrivate(each.kept)));
  const earlier = await chooseEarlier(asked, mayContinue, checks);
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
  const { unfinished, isLocked, unlock } = await lockEarlierRecordings(ownerId, options.startNew);
  let opened: OpenedRecording | undefined;
  try {
    opened = await choose(ownerId, sampleRate, unfinished, options);
    if (!isLocked()) throw refuse('owned_elsewhere');
    return opened;
  } catch (failure) {
    opened?.managed.dispose();
    throw failure;
  } finally {
    await releaseOthers(unfinished.filter((managed) => managed !== opened?.managed));
    unlock();
  }
}

const toContinuityError = (failure: unknown): PersonalRecordingContinuityError =>
  failure instanceof PersonalRecordingContinuityError
    ? failure
    : refuse('recovery_failed', failure);

/** Delays between attempts. A page that was just closed may still control its recording. */
const closingWaitsMs = [100, 200, 400, 800];

/**
 * Returns the recording for a start outside a conference: the chosen one, one that was interrupted recently, or a new
 * one. Throws if it would not be safe to continue.
 */
export const openPersonalRecordingContinuity = (
  ...start: Parameters<typeof open>
): Promise<OpenedRecording> =>
  retry(
    () =>
      open(...start).catch((failure: unknown) => {
        throw toContinuityError(failure);
      }),
    (failure, attempt) => {
      const { code } = failure as PersonalRecordingContinuityError;
      return code === 'owned_elsewhere' ? closingWaitsMs[attempt] : undefined;
    },
  );
