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
    const progressAt = updateProgress(managed, recorderSocket);
    const isComplete = storedSequence(managed) >= managed.cursor.sequence;
    if (isComplete || Date.now() - progressAt < progressWaitMs) return recorderSocket;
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

/** When the service last stored more audio from each connection of the recorder, and how much it had then. */
const lastProgress = new WeakMap<WebSocket, { sequence: bigint; at: number }>();

/** Compares the service's audio with the last call. Returns when the service last stored more from this connection. */
function updateProgress(managed: ManagedRecording, socket: WebSocket): number {
  const sequence = storedSequence(managed);
  const last = lastProgress.get(socket);
  if (last && sequence <= last.sequence) return last.at;
  const at = Date.now();
  lastProgress.set(socket, { sequence, at });
  return at;
}
