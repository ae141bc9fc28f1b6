import { waitUnlessAborted } from '#base/abortable.ts';
import { randomUuid } from '#base/random.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { createRecorder } from '#features/microphone/audio/createRecorder.ts';
import { extensionForMime } from '#features/microphone/audio/fileNames.ts';
import type { CaptureRecorder } from '#features/microphone/captureShapes.ts';
import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';
import { saveNativeSessionMetadata } from '#features/microphone/native/sessionMetadata.ts';
import { checkRecordingPermissions } from '#features/microphone/sources/permissionCheck.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { awaitAsrModelReservation, logAsrModelChoice } from '#features/realtime/asrReservation.ts';
import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import { loadConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/loadCheckpoint.ts';
import { showEarlierWords } from '#features/realtime/session/earlierWords.ts';
import { openRealtimeSession } from '#features/realtime/session/openSession.ts';
import { recordedEarlierMs } from '#features/realtime/session/recordedPosition.ts';
import { untilServiceReady } from '#features/realtime/session/serviceReady.ts';
import {
  connectInAdvance,
  managedRecording,
  transcribedMomentId,
} from '#features/realtime/transcription.ts';
import {
  endError,
  offerSystemAudio,
  showError,
  showResumeStage,
} from '#features/recorderState/changes.ts';
import type { TakeSound } from '#features/recorderState/currentTake.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { recordingFileName } from '#features/recorderState/recordingFileName.ts';
import { RECORDING_AUDIO_BITS_PER_SECOND } from '#features/upload/copies/limits.ts';
import { hasRecoverableSegmentedRecordingMedia } from '#features/upload/copies/soundOfMoment.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { t } from '#i18n/texts.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import {
  cachedSummaryCapabilities,
  loadSummaryCapabilities,
} from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { interruptRecording } from '../control/pause.ts';
import { endResumableLookups } from '../recovery/resumableRecording.ts';
import { openLocalCopies } from '../take/localCopies.ts';
import type { PreparedTake, Take, TakeRequest } from '../take/take.ts';
import { watchTracks } from './interruptions.ts';
import { isPrivate } from './isPrivate.ts';
import { openInputs } from './openInputs.ts';
import { startCapture } from './startCapture.ts';

/** Loads what an earlier page has stored about the same conference recording. */
async function loadCheckpoint({
  ownerId,
  conferenceTarget,
}: TakeRequest): Promise<LoadedConferenceCheckpoint | undefined> {
  if (ownerId === undefined || !conferenceTarget) return undefined;
  return loadConferenceRealtimeCheckpoint(ownerId, conferenceTarget);
}

/** Sets the options of live transcription to those that the user has chosen. */
async function chooseOptions(take: Take): Promise<void> {
  const { summaryDetailLevel, transcriptOutputLanguages } = useRecorderStore.getState();
  const capabilities =
    transcriptOutputLanguages.length > 0
      ? await loadSummaryCapabilities()
      : cachedSummaryCapabilities();
  take.options = {
    summaryDetailLevel,
    canTranslateTranscript: capabilities?.transcript_translation_supported === true,
  };
}

const newIdentity = ({ conferenceTarget }: TakeRequest, startedAt: Date): RecordingIdentity => ({
  title:
    conferenceTarget?.session_title.trim() ||
    t('recorder.momentTitlePrefix') + formatTimeOfDay(startedAt),
  occurredAt: startedAt.toISOString(),
  timeZone: deviceTimeZone(),
  idempotencyKey: randomUuid(),
});

function createEncoder({ stream, phone }: TakeSound, mimeType: string): CaptureRecorder {
  if (phone) return new NativeMediaRecorder(phone, stream);
  const audioBitsPerSecond = RECORDING_AUDIO_BITS_PER_SECOND;
  return createRecorder(stream, { mimeType, audioBitsPerSecond }) as CaptureRecorder;
}

/** Opens the inputs after the user has granted the permissions. */
async function openSound(take: Take, checkpoint?: LoadedConferenceCheckpoint): Promise<TakeSound> {
  await waitUnlessAborted(checkRecordingPermissions(take.request.source), take.signal);
  // The permission dialog may have hidden the page, which must not cancel the start.
  take.isCancelled = false;
  take.assertGoesOn();

  take.stages.enter('capture');
  offerSystemAudio();
  const sound = await openInputs(take, checkpoint);
  if (!sound.phone && sound.stream.getAudioTracks().length === 0)
    throw new UserFacingError(t('errors.noAudioCaptured'));
  watchTracks(sound, take.inputsSignal);
  return sound;
}

/**
 * Opens the live transcription session, and returns the identity of the recording. If an earlier recording is
 * continued, returns the identity of that recording.
 */
async function identify(take: Take, sound: TakeSound, checkpoint?: LoadedConferenceCheckpoint) {
  const { request } = take;
  const now = new Date();
  const proposed = checkpoint?.identity ?? newIdentity(request, now);
  const session = await openRealtimeSession({
    stream: sound.stream,
    identity: proposed,
    checkpoint,
    ownerId: request.ownerId,
    conferenceTarget: request.conferenceTarget,
    startNew: request.startNew,
    continuedId: request.continuedId,
    source: request.source,
    isNeeded: request.programStream !== undefined,
    hasLocalMedia: hasRecoverableSegmentedRecordingMedia,
    isPrivate,
    assertGoesOn: take.assertGoesOn,
    onStage: take.stages.enter,
  });
  // Set this before the next check. If the start fails there, `endFailedStart` needs the recording.
  take.managed = managedRecording();
  take.assertGoesOn();
  const { identity, isRestored } = session ?? { identity: proposed, isRestored: false };
  writeRecorder({ recordingKey: identity.idempotencyKey });
  if (request.continuedId && !isRestored) showError(t('errors.earlierRecordingLeft'));
  // The sound of a restored recording is sorted by the recording's own time, which never goes back.
  const startedAt = (isRestored && take.managed?.ownTime) || now;
  const sessionId = sound.phone?.sessionId;
  if (sessionId)
    saveNativeSessionMetadata(sessionId, {
      ownerId: request.ownerId!,
      startedAt: startedAt.toISOString(),
      recordedEarlierMs: recordedEarlierMs(),
      ...identity,
    });
  return { identity, startedAt, isRestored, isTranscribed: session !== undefined };
}

const lookupPatienceMs = 3000;

function stopForStorage(take: Take, error: string): void {
  if (!take.isCurrent()) return;
  interruptRecording('storage');
  showError(error);
}

/** Shows a warning while new sound is only in memory. */
function showWarning(take: Take, warning: string, isOver: boolean): void {
  if (isOver) endError(warning);
  else if (take.isRunning) showError(warning);
}

/** The time after the press of "Continue" when a recording begins even if the service isn't ready. */
const servicePatienceMs = 1000;

/**
 * Waits until the service accepts live audio. Returns false if the recording begins without it, because the user has
 * chosen to continue an earlier recording and is already speaking.
 */
async function untilReadyOrLate(
  { askedAt, continuedId }: TakeRequest,
  serviceReady: Promise<void>,
  isRestored: boolean,
): Promise<boolean> {
  const ready = serviceReady.then(() => true);
  if (!isRestored || continuedId === undefined) return ready;
  return (await withSoftTimeout(ready, askedAt + servicePatienceMs - Date.now())) === true;
}

/** Prepares a recording and starts it. Throws if the start is cancelled. */
export async function prepareTake(take: Take): Promise<void> {
  const { request, stages } = take;
  const { ownerId, conferenceTarget } = request;
  const { transcriptionMode } = useRecorderStore.getState();
  const reservation = awaitAsrModelReservation(transcriptionMode);
  if (ownerId !== undefined) connectInAdvance(ownerId);
  const checkpoint = await loadCheckpoint(request);
  const sound = await openSound(take, checkpoint);
  stages.enter('options');
  showResumeStage('preparing');
  // Wait until no lookup uses the earlier recording that this one continues. The timeout is for a database that doesn't
  // respond.
  const lookupsEnded = withSoftTimeout(endResumableLookups(), lookupPatienceMs);
  await Promise.all([reservation, chooseOptions(take), lookupsEnded]);
  take.assertGoesOn();

  const encoder = createEncoder(sound, request.mimeType);
  const { identity, startedAt, isRestored, isTranscribed } = await identify(
    take,
    sound,
    checkpoint,
  );
  const isContinued = isRestored || checkpoint !== undefined;
  const copies = await openLocalCopies({
    ownerId,
    identity,
    startedAt,
    encoder,
    filename: `${recordingFileName(startedAt, identity)}.${extensionForMime(encoder.mimeType)}`,
    // An earlier page may have used the recording's key for its own copy. The service would take both for one upload.
    idempotencyKey: isContinued ? randomUuid() : identity.idempotencyKey,
    momentId: checkpoint?.momentId ?? (isRestored ? transcribedMomentId() : undefined),
    isOfConference: conferenceTarget !== undefined,
    isOnPhone: sound.phone !== undefined,
    onStage: stages.enter,
    onWarning: (warning, isOver) => showWarning(take, warning, isOver),
    onFull: (error) => stopForStorage(take, error),
  });
  const prepared: PreparedTake = Object.assign(take, { identity, startedAt, encoder, copies });
  try {
    take.assertGoesOn();
    if (isTranscribed) logAsrModelChoice(transcriptionMode, isContinued);
    stages.enter('server_ready');
    const { assertGoesOn } = take;
    const serviceReady = isTranscribed
      ? untilServiceReady({ isRestored, conferenceTarget, assertGoesOn })
      : Promise.resolve();
    const isReady = await untilReadyOrLate(request, serviceReady, isRestored);
    take.assertGoesOn();
    // If this fails, the earlier words are missing only in the live transcript, not in the moment.
    if (isRestored && !checkpoint) showEarlierWords().catch(reportUnexpectedError);
    startCapture(prepared, {
      isContinued,
      isTranscribed,
      serviceReady: isReady ? undefined : serviceReady,
    });
  } catch (failure) {
    copies.discard();
    throw failure;
  }
}
