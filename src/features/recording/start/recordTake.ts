/*
 * Takes a recording from the permission check to the start of its capture. `recordTake` runs the
 * steps in order: it loads a checkpoint, opens the sound, settles the identity, opens the local
 * copies, waits for the service and begins the capture. The steps share state through `running`
 * and `channel`, so the sound must be open before the recorder is created, and the session must be
 * prepared before `channel.continuity` is read. After long waits `assertGoesOn` is called again,
 * because the take may have ended in the meantime.
 */
import { awaitAsrModelReservation, logAsrModelChoice } from '#features/realtime/asrReservation.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { openSpareSocket } from '#features/realtime/channel/spareSocket.ts';
import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import { loadConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/loadCheckpoint.ts';
import { askRecordingCapabilities } from '#features/realtime/continue/capabilities.ts';
import { keptRecordingPrefix } from '#features/realtime/managed/device/storedRecording.ts';
import {
  cachedSummaryCapabilities,
  loadSummaryCapabilities,
} from '#records/summary/capabilities/loadSummaryCapabilities.ts';
import { RECORDING_AUDIO_BITS_PER_SECOND } from '#features/upload/segmented/limits.ts';
import { randomUuid } from '#base/random.ts';
import { storedKeys } from '#base/stored.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { formatTimeOfDay } from '#texts/dates.ts';
import { deviceTimeZone } from '#texts/deviceTimeZone.ts';
import { t } from '#texts/texts.ts';
import { checkRecordingPermissions } from '#features/microphone/sources/permissionCheck.ts';
import { watchCaptureTracks } from '../take/trackWatch.ts';
import type { CaptureRecorder } from '#features/microphone/captureShapes.ts';
import type { RecordingIdentity } from '#records/moments/recordingIdentity.ts';
import { extensionForMime } from '#features/microphone/audio/fileNames.ts';
import { recordingFileName } from '#features/recorder/recordingFile.ts';
import { running } from '#features/recorder/running.ts';
import { SpokenError } from '#features/microphone/spokenError.ts';
import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';
import { saveNativeSessionMetadata } from '#features/microphone/native/sessionMetadata.ts';
import { offerSystemAudio, showRecordingKey } from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { beginCapture, followRecorder } from './capturing.ts';
import { endResumableLookups } from '../recovery/resumableRecording.ts';
import { openLocalCopies } from '../take/localCopies.ts';
import { showEarlierWords } from './earlierWords.ts';
import { openInputs, openProgram } from './openInputs.ts';
import { prepareTranscription } from './prepareTranscription.ts';
import { untilServerReady } from './serverReady.ts';
import { assertGoesOn, type PreparedTake, type Take } from '../take/take.ts';

/** What an earlier page has left of the same conference recording. */
async function loadCheckpoint({
  ownerId,
  conferenceTarget,
}: Take): Promise<LoadedConferenceCheckpoint | undefined> {
  // A checkpoint belongs to one owner and one conference, so without either there is nothing to
  // look up.
  if (ownerId === undefined || !conferenceTarget) return undefined;
  return loadConferenceRealtimeCheckpoint(ownerId, conferenceTarget);
}

/** What the live session is to do, as the user has chosen. */
async function chooseOptions(): Promise<void> {
  const { summaryDetailLevel, summaryExecutionMode, transcriptOutputLanguages } =
    useRecorderStore.getState();
  // Waits for the service only if the user has chosen output languages. Otherwise the cached
  // answer will do, and if there is none, translation counts as unsupported.
  const capabilities =
    transcriptOutputLanguages.length > 0
      ? await loadSummaryCapabilities()
      : cachedSummaryCapabilities();
  running.options = {
    summaryDetailLevel,
    summaryExecutionMode,
    canTranslateTranscript: capabilities?.transcript_translation_supported === true,
  };
}

/**
 * A blank session title such as "  " is trimmed to an empty string, so `||` falls back to the
 * prefix and the time of day, just as it does without a conference.
 */
const newIdentity = ({ conferenceTarget }: Take, startedAt: Date): RecordingIdentity => ({
  title:
    conferenceTarget?.session_title.trim() ||
    t('recorder.momentTitlePrefix') + formatTimeOfDay(startedAt),
  occurredAt: startedAt.toISOString(),
  timeZone: deviceTimeZone(),
  idempotencyKey: randomUuid(),
});

/**
 * Call this after `openStream`, because it looks in `running.capture` for the phone's recorder.
 * That recorder doesn't get `mimeType`, so the file extension is later taken from the recorder and
 * not from the take.
 */
function createRecorder(stream: MediaStream, mimeType: string): CaptureRecorder {
  const { nativeMicrophone } = running.capture;
  if (nativeMicrophone) return new NativeMediaRecorder(nativeMicrophone, stream);
  const audioBitsPerSecond = RECORDING_AUDIO_BITS_PER_SECOND;
  return new MediaRecorder(stream, { mimeType, audioBitsPerSecond }) as CaptureRecorder;
}

/** Opens what is to be heard, once the user has allowed it. */
async function openStream(
  take: Take,
  checkpoint?: LoadedConferenceCheckpoint,
): Promise<MediaStream> {
  await checkRecordingPermissions(take.source);
  // The question for the permission may have hidden the page, and that is no reason to give up.
  if (take.isCurrent()) running.start.aborted = false;
  // This check has to follow the reset above, or a start whose page was hidden by the question
  // would end here. Only the current take may reset the flag, because `running` is shared between
  // takes.
  assertGoesOn(take);

  take.stages.enter('capture');
  offerSystemAudio();
  const inputs = await openInputs(take, checkpoint);
  // A program replaces the microphone as the recorded stream, but the inputs are opened in both
  // cases because the program may need them.
  const stream = take.programStream ? await openProgram(take, inputs) : inputs.stream;
  const { nativeMicrophone } = running.capture;
  // The phone's recorder keeps the sound itself and gives the page a stream without tracks, so an
  // empty stream is an error only without it.
  if (!nativeMicrophone && stream.getAudioTracks().length === 0)
    throw new SpokenError(t('errors.noAudioCaptured'));
  watchCaptureTracks(stream, take.isCurrent, nativeMicrophone);
  return stream;
}

/** Settles which recording this is: a new one, or one that an earlier page has begun. */
async function identify(take: Take, stream: MediaStream, checkpoint?: LoadedConferenceCheckpoint) {
  const recorder = createRecorder(stream, take.mimeType);
  const now = new Date();
  // The identity of a checkpoint takes precedence over a new one, and the identity that the
  // session returns takes precedence over both.
  const proposed = checkpoint?.identity ?? newIdentity(take, now);
  const session = await prepareTranscription(take, stream, proposed, checkpoint);
  // Checked before the key is shown, so that a take that has ended doesn't put its key into the
  // recorder's state.
  assertGoesOn(take);
  const { identity, isRestored } = session ?? { identity: proposed, isRestored: false };
  showRecordingKey(identity.idempotencyKey);
  const sessionId = running.capture.nativeMicrophone?.sessionId;
  // The owner is known here, because the phone's recorder is used only if `ownerId` is defined.
  if (sessionId) saveNativeSessionMetadata(sessionId, { ownerId: take.ownerId!, ...identity });
  // A restored recording keeps its own time if it has one. A new recording, or a restored one
  // without that time, starts at `now`.
  const startedAt = (isRestored && channel.continuity?.ownTime) || now;
  // This is a copy, so later changes to the fields of `take` don't reach `prepared`.
  const prepared: PreparedTake = { ...take, startedAt, recorder, identity };
  return { prepared, isRestored, isTranscribed: session !== undefined };
}

/** Lets the service answer while the microphone opens. An earlier recording is taken up before it is connected. */
function askAhead(ownerId: number): void {
  askRecordingCapabilities();
  // A single stored key with the owner's prefix is enough to do without the spare connection.
  if (storedKeys(keptRecordingPrefix(ownerId)).length === 0) openSpareSocket();
}

/**
 * Makes one recording, from the user's permission to its first sound. Whoever ends the start meanwhile makes the next
 * step fail.
 */
export async function recordTake(take: Take): Promise<void> {
  // Read once, so that the reservation and the later log entry refer to the same mode even if the
  // user changes it during the start.
  const { transcriptionMode } = useRecorderStore.getState();
  // Not awaited yet, so the reservation proceeds while the user answers the permission question
  // and the microphone opens.
  const reservation = awaitAsrModelReservation(transcriptionMode);
  if (take.ownerId !== undefined) askAhead(take.ownerId);
  // Loaded before the inputs are opened, because they depend on it.
  const checkpoint = await loadCheckpoint(take);
  const stream = await openStream(take, checkpoint);
  take.stages.enter('options');
  // Who still asks whether an earlier recording can go on holds it.
  await Promise.all([reservation, chooseOptions(), endResumableLookups()]);
  assertGoesOn(take);

  const { prepared, isRestored, isTranscribed } = await identify(take, stream, checkpoint);
  const { startedAt, recorder, identity } = prepared;
  // A recording can be continued in two ways: the session has restored it, or an earlier page has
  // left a checkpoint of its conference.
  const isContinued = isRestored || checkpoint !== undefined;
  // A new recording uses one key for its identity and its upload. A continued one keeps its
  // identity but gets a fresh upload key, so that its file isn't taken for the copy that an
  // earlier page made under the old key. The moment of a checkpoint comes first, then that of a
  // restored session, and a new recording has none yet.
  const copies = await openLocalCopies(prepared, {
    filename: `${recordingFileName(startedAt, identity.timeZone)}.${extensionForMime(recorder.mimeType)}`,
    idempotencyKey: isContinued ? randomUuid() : identity.idempotencyKey,
    momentId: checkpoint?.momentId ?? (isRestored ? channel.session.momentId : undefined),
  });
  // From here on the local copies exist, so a failure has to discard them before it is passed on.
  // Earlier failures have no copies to remove.
  try {
    assertGoesOn(take);
    if (isTranscribed) logAsrModelChoice(transcriptionMode, isContinued);
    // Without live transcription there is no service to wait for, so `awaitsUser` is false at
    // once.
    const managed = isTranscribed ? channel.continuity : undefined;
    const awaitsUser = managed ? await untilServerReady(take, managed, isRestored) : false;
    // The wait for the service may have been long, and a take that ended during it must not begin
    // to capture.
    assertGoesOn(take);
    // Without them the transcript only lacks what was said before, which the moment will have.
    if (isRestored && !checkpoint) showEarlierWords().catch(reportUnexpectedError);
    // Nothing is awaited between the last check and `beginCapture`, so no other task can end the
    // take in between. The earlier words load on their own and don't delay the capture.
    followRecorder(prepared, copies);
    beginCapture(prepared, copies, { isContinued, awaitsUser, isTranscribed });
  } catch (failure) {
    // The caller still gets the original failure after the copies are discarded.
    copies.discard();
    throw failure;
  }
}
