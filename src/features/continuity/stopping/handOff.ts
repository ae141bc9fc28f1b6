import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { recoverAudioPage } from '../device/audioPages.ts';
import type { StopHandOffReason } from '../device/keptRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';

const maxGenerations = 60n;
const maxAttachesWithoutProgress = 3;

function generationsSinceStop({ snapshot }: ManagedRecording): bigint {
  const { pendingControl: stop, generation = 0n } = snapshot ?? {};
  const isKnown = stop?.action === RecordingControlAction.STOP && stop.generation > 0n;
  return isKnown && generation > stop.generation ? generation - stop.generation : 0n;
}

/** Whether the stored frames continue without a gap after the audio that the service has. */
async function tailFollowsDurable(managed: ManagedRecording): Promise<boolean> {
  // A live-only recording can stop without its stored frames, because the upload supplies the missing audio.
  if (managed.liveOnly) return true;
  await managed.sound.restorePosition();
  const { snapshot, cursor } = managed;
  const durable = snapshot?.watermarks?.durableAudio;
  if (durable?.segmentId !== cursor.segmentId || durable.sequence === cursor.sequence) return true;
  if (durable.sequence > cursor.sequence) return false;
  const [next] = await recoverAudioPage(managed);
  return next?.recordingInput?.cursor?.sequence === durable.sequence + 1n;
}

/** Returns why connecting again makes no sense, or undefined if it does. */
async function handOffReason(managed: ManagedRecording): Promise<StopHandOffReason | undefined> {
  if (generationsSinceStop(managed) >= maxGenerations) return 'attach_limit';
  if (managed.kept.stopRecoveryAttaches >= maxAttachesWithoutProgress) return 'stalled';
  return (await tailFollowsDurable(managed)) ? undefined : 'tail_unavailable';
}

/**
 * Leaves the missing audio of a stopped recording to the upload, if connecting again makes no sense. Returns whether it
 * has done so.
 */
export async function handOffIfStuck(managed: ManagedRecording): Promise<boolean> {
  restartCountAfterProgress(managed);
  const reason = await handOffReason(managed);
  managed.keep(reason ? { stopRecoveryHandOff: { at: Date.now(), reason } } : {});
  return reason !== undefined;
}

/** Counts the connections from 0 again if the service has stored more audio since the last one. */
function restartCountAfterProgress({ kept, snapshot }: ManagedRecording): void {
  const durable = snapshot?.watermarks?.durableAudio;
  const before = kept.stopRecoveryDurable;
  const hasProgress =
    durable?.segmentId !== before?.segmentId ||
    (durable?.sequence ?? 0n) > (before?.sequence ?? 0n);
  if (hasProgress) kept.stopRecoveryAttaches = 0;
  kept.stopRecoveryDurable = durable;
}
