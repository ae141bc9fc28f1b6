import type { ManagedRecording } from '../managedRecording.ts';
import { attach } from '../steps/attach.ts';
import { handOffIfStuck } from './handOff.ts';
import { openRecoverySocket } from './recoverySocket.ts';

const progressWaitMs = 30_000;

/**
 * Returns the connection over which a stop sends its missing audio: the recorder's own, or one that is used only for the
 * stop. Undefined if the missing audio is left to the upload.
 */
export async function connectForStop(
  managed: ManagedRecording,
  recorderSocket?: WebSocket,
): Promise<WebSocket | undefined> {
  const isOpen = recorderSocket?.readyState === WebSocket.OPEN;
  if (isOpen && !managed.recoverySocket) {
    watchProgress(managed, recorderSocket);
    if (!isStuck(managed)) return recorderSocket;
    recorderSocket.close();
  }
  if (!managed.kept.start) throw new Error('Recording START metadata is missing');
  const { readyState = WebSocket.CLOSED } = managed.recoverySocket ?? {};
  if (readyState <= WebSocket.OPEN) return managed.recoverySocket;
  if (await handOffIfStuck(managed)) return undefined;
  await attach(managed);
  managed.keep({ stopRecoveryAttaches: managed.kept.stopRecoveryAttaches + 1 });
  await openRecoverySocket(managed);
  return managed.recoverySocket;
}

/** Returns the number of the last frame in the current segment that the service has stored. */
function storedSequence({ snapshot, segment }: ManagedRecording): bigint {
  const durable = snapshot?.watermarks?.durableAudio;
  return durable?.segmentId === segment.segmentId ? durable.sequence : 0n;
}

/** Remembers when the service last stored more audio from the recorder's connection. */
function watchProgress(managed: ManagedRecording, socket: WebSocket): void {
  const sequence = storedSequence(managed);
  const before = managed.stopProgress;
  if (before?.socket !== socket || sequence > before.sequence)
    managed.stopProgress = { socket, sequence, at: Date.now() };
}

/** Whether the service still lacks audio, but has stored none for a while. */
const isStuck = (managed: ManagedRecording): boolean =>
  storedSequence(managed) < managed.cursor.sequence &&
  Date.now() - (managed.stopProgress?.at ?? 0) >= progressWaitMs;
