import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { untilOnline } from '#base/untilSeen.ts';
import { fileWithAudioExtension } from '#features/microphone/audio/fileNames.ts';
import { convertToMp3File } from '#features/microphone/audio/mp3File.ts';
import { deleteNativeSession } from '#features/microphone/native/deleteSessions.ts';
import {
  type NativeRecoveredSession,
  recoverNativeRecorderSessions,
} from '#features/microphone/native/recovery.ts';
import { readNativeSessionMetadata } from '#features/microphone/native/sessionMetadata.ts';
import { recordingFileName } from '#features/recorderState/recordingFileName.ts';
import { keyThatAsksFirst, needsConsent } from '#features/upload/copies/consent.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { RecordingOwnerChangedError } from '#features/upload/copies/failures.ts';
import { recordingIdOf } from '#features/upload/copies/fileIds.ts';
import { keepFile } from '#features/upload/copies/keepFile.ts';
import { currentPeriod } from '#features/upload/copies/period.ts';
import { deliverNow, onDelivery } from '#features/upload/sending/deliver.ts';
import { createRecordedMoment, MomentGoneError } from '#features/upload/sending/recordedMoment.ts';
import { mayPassLater } from '#features/upload/service/retryable.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { t } from '#i18n/texts.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { hasReaders } from '../start/isPrivate.ts';
import { addCopyToMoment } from './wantPhoneSound.ts';

/**
 * Returns the file of a recovered recording. After a crash, the sound is uncompressed, so it is converted to MP3 for a
 * faster upload.
 */
async function readFile(
  { kind, file, identity: storedIdentity }: NativeRecoveredSession,
  identity: RecordingIdentity,
): Promise<File> {
  const name = recordingFileName(
    new Date(storedIdentity?.startedAt ?? identity.occurredAt),
    identity,
  );
  const plain = fileWithAudioExtension(file, name);
  return kind === 'killed' ? convertToMp3File(file, name).catch(() => plain) : plain;
}

/**
 * Returns an identity for a recording without metadata. Because of the prefix in its key, the user is asked whether the
 * recording becomes a moment.
 */
const unknownIdentity = ({ sessionId }: NativeRecoveredSession): RecordingIdentity => ({
  title: t('recorder.momentTitlePrefix') + formatTimeOfDay(new Date()),
  occurredAt: new Date().toISOString(),
  timeZone: deviceTimeZone(),
  idempotencyKey: keyThatAsksFirst(sessionId),
});

const askAgainMs = 30_000;

/**
 * Creates the moment of a recording if needed, because the readers of a moment are found by its id. Returns whether
 * other people could play the sound there. Waits for the service. If the service refuses to answer, returns true, so
 * that the user is asked. Throws if the user has signed out.
 */
async function createMomentAndCheckReaders(
  ownerId: number,
  identity: RecordingIdentity,
): Promise<boolean> {
  const period = currentPeriod();
  const { signal } = period.end;
  // The phone may have needed minutes to hand over the sound. The moment must not go to the next user.
  if (period.ownerId !== ownerId) throw new RecordingOwnerChangedError('The user has signed out');
  const { idempotencyKey } = identity;
  const ask = async () => {
    await untilOnline(signal);
    if (await hasReaders(ownerId, idempotencyKey)) return true;
    signal.throwIfAborted();
    return hasReaders(ownerId, idempotencyKey, await createRecordedMoment(identity));
  };
  try {
    return await retry(ask, (failure) => (mayPassLater(failure) ? askAgainMs : undefined), signal);
  } catch (failure) {
    signal.throwIfAborted();
    // If the moment was deleted, the upload itself asks the user whether to create a new moment.
    return !(failure instanceof MomentGoneError);
  }
}

/**
 * Deletes the phone's own copy when the moment has the sound. Until then, it is the only copy on a disk, because the
 * browser's storage is full.
 */
function deleteWhenSaved(localId: string, sessionId: string): void {
  const stop = onDelivery((deliveredId, { outcome, momentId }) => {
    // `SAVED` without a moment only means that this page no longer has the copy.
    if (deliveredId !== localId || outcome !== 'SAVED' || momentId === undefined) return;
    stop();
    deleteNativeSession(sessionId).catch(() => {});
  });
}

/**
 * Stores the recording with the other copies. Returns whether the phone may delete its own file. The phone may have
 * recorded for hours after its page was lost, so the user is asked before others can hear that.
 */
async function keepRecording(ownerId: number, recovered: NativeRecoveredSession): Promise<boolean> {
  const { sessionId, identity: storedIdentity } = recovered;
  const identity = storedIdentity ?? unknownIdentity(recovered);
  const { title, occurredAt, timeZone, idempotencyKey } = identity;
  const asksUser =
    storedIdentity &&
    !storedIdentity.isWanted &&
    (await createMomentAndCheckReaders(ownerId, storedIdentity));
  // The phone may return the same recording again, so the copy's id is derived from the session's id.
  const localId = recordingIdOf(`native-${sessionId}`);
  const { durable } = await keepFile({
    localId,
    ownerId,
    file: await readFile(recovered, identity),
    durationSec: Math.max(1, Math.round(recovered.durationMs / 1000)),
    fallbackMoment: {
      title,
      occurredAt,
      timeZone,
      idempotencyKey: asksUser ? keyThatAsksFirst(idempotencyKey) : idempotencyKey,
    },
  });
  const error = t('recordingRecovery.notPublished');
  if (asksUser)
    await recordings.change(localId, (copy) => (needsConsent(copy) ? { error } : undefined));
  // The user may have continued or finished the recording before the file was stored.
  if (readNativeSessionMetadata(sessionId)?.isWanted)
    await addCopyToMoment(localId, idempotencyKey);
  if (!durable) deleteWhenSaved(localId, sessionId);
  if (storedIdentity) void deliverNow(localId).catch(() => {});
  return durable;
}

/**
 * Stores and uploads the recordings that the mobile shell has kept since an earlier start of the application, or could
 * not hand over to this page.
 */
export const recoverNativeRecordings = singleFlight(
  (userId: number): Promise<void> =>
    recoverNativeRecorderSessions(
      userId,
      (recovered) => keepRecording(userId, recovered),
      (details) => reportClientErrorThrottled('recording-recovery', 'native_session', details),
    ),
  String,
);

onFocusOrReconnect(() => {
  const { ownerId } = currentPeriod();
  if (ownerId !== undefined && !document.hidden) recoverNativeRecordings(ownerId).catch(() => {});
});
