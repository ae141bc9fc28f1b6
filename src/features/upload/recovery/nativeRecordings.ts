import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { recordingFileName } from '#features/recorderState/recordingFileName.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { fileWithAudioExtension } from '#features/microphone/audio/fileNames.ts';
import { convertToMp3File } from '#features/microphone/audio/mp3File.ts';
import {
  type NativeRecoveredSession,
  recoverNativeRecorderSessions,
} from '#features/microphone/native/recovery.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { recordingIdOf } from '../copies/fileIds.ts';
import { keepFile } from '../copies/keepFile.ts';
import { orphanedRecordingPrefix } from '../copies/copy.ts';
import { deliverNow } from '../sending/deliver.ts';

/**
 * Returns the file of a recovered recording. After a crash, the sound is uncompressed, so it is converted to MP3 for a
 * faster upload.
 */
async function readFile(
  { kind, file, identity: known }: NativeRecoveredSession,
  identity: RecordingIdentity,
): Promise<File> {
  const name = recordingFileName(new Date(known?.startedAt ?? identity.occurredAt), identity);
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
  idempotencyKey: orphanedRecordingPrefix + sessionId,
});

/** Stores the recording with the other copies. Returns whether the phone may delete its own file. */
async function keep(ownerId: number, recovered: NativeRecoveredSession): Promise<boolean> {
  const identity = recovered.identity ?? unknownIdentity(recovered);
  const { title, occurredAt, timeZone, idempotencyKey } = identity;
  // The phone may return the same recording again, so the copy's id is derived from the session's id.
  const localId = recordingIdOf(`native-${recovered.sessionId}`);
  const { durable } = await keepFile({
    localId,
    ownerId,
    file: await readFile(recovered, identity),
    durationSec: Math.max(1, Math.round(recovered.durationMs / 1000)),
    fallbackMoment: { title, occurredAt, timeZone, idempotencyKey },
  });
  if (durable && recovered.identity) void deliverNow(localId).catch(() => {});
  return durable;
}

/** Stores and uploads the recordings that the mobile shell has kept since an earlier start of the application. */
export const recoverNativeRecordings = (userId: number): Promise<void> =>
  recoverNativeRecorderSessions(
    userId,
    (recovered) => keep(userId, recovered),
    (details) => reportClientErrorThrottled('recording-recovery', 'native_session', details),
  );
