import { registerRecordingUploadRecovery } from '#features/upload/recovery/register.ts';
import { recordingDurationSeconds } from '#features/microphone/audio/duration.ts';
import { convertToMp3File } from '#features/microphone/audio/mp3File.ts';
import { endLocalCommit, linkLocalCommitToRecovery } from '#features/recorder/localCommits.ts';
import { isIOSNativeAudioMime } from '#features/recorder/recordingFile.ts';
import { probeMediaDuration } from '../lifecycle/mediaDuration.ts';
import type { RecordingFinish } from './recordingFinish.ts';

const probe = (file: Blob) => probeMediaDuration(file).catch(() => undefined);

/** Every device plays AAC; what the browser has recorded in another format is converted, unless that fails. */
export async function playable(file: File, signal: AbortSignal): Promise<File> {
  if (isIOSNativeAudioMime(file.type)) return file;
  try {
    return await convertToMp3File(file, file.name, signal);
  } catch {
    return file;
  }
}

/** Keeps the file on this device until a moment holds it. Only then may the memory let go of it. */
export async function keepWholeFile(finish: RecordingFinish, file: File): Promise<void> {
  const { take, copies, handle, signal, commit, segmented, durationSec } = finish;
  const kept = await registerRecordingUploadRecovery({
    ownerId: take.ownerId!,
    momentId: handle.momentId(),
    file,
    durationSec: recordingDurationSeconds(await probe(file), undefined, durationSec),
    fallbackMoment: take.identity,
    realtimeFinalized: handle.finalized(),
    // Nobody sends it any more once its user has gone.
    state: signal.aborted ? 'WAITING_FOR_NETWORK' : 'STANDBY',
    segmentedLocalId: segmented?.localId,
  });
  finish.kept = { ...kept, size: file.size };
  await segmented?.linkLocalBackup(kept.recoveryId, kept.durable);
  if (!kept.durable) return linkLocalCommitToRecovery(kept.recoveryId, commit);
  copies.backup.release();
  endLocalCommit(commit);
}
