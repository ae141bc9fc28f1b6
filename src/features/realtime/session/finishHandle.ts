import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { decodeRealtimeMessage, encodeRealtimeMessage } from '#features/continuity/messages.ts';
import { attachConferenceContinuityMoment } from '#features/continuity/opening/associations.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { recoverStop } from '#features/continuity/stopping/stopRecovery.ts';
import { momentsApi } from '#models/moments/api.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import { type FinishCallbacks, FinishedSession, type FinishOptions } from './finishedSession.ts';

/**
 * Reads from the moment what the service has done with the results of a session that it doesn't manage. Returns whether
 * there is nothing left to wait for.
 */
async function followPlainSession(
  session: FinishedSession,
  isListening: boolean,
): Promise<boolean> {
  const { momentId, runId, finalization, options } = session;
  if (momentId && finalization !== 'possible') return true;
  if (!momentId || !runId) return !isListening || !options.isStarted;
  try {
    const { moment } = await momentsApi.getMoment(momentId);
    const isOther = moment.id !== momentId || moment.summary_run_id !== runId;
    if (isOther || moment.status === 'failed') return true;
    if (moment.realtime_finalization_accepted) session.acceptTranscript();
    return moment.realtime_finalization_accepted || !moment.processing_generation;
  } catch (failure) {
    return !isRetryableError(failure);
  }
}

/** Tries to stop a managed recording at the service, and returns its new state. */
async function stopAtService(managed: ManagedRecording, socket?: WebSocket) {
  if (!socket) await recoverStop(managed);
  const snapshot = await refreshSnapshot(managed);
  if (snapshot.stopReceipt) return snapshot;
  await recoverStop(managed, socket);
  return refreshSnapshot(managed);
}

/**
 * Stops a managed recording. When it has ended at the service, deletes its data from this device. Returns whether there
 * is nothing left to wait for.
 */
async function finishManagedRecording(
  session: FinishedSession,
  managed: ManagedRecording,
  /** The recorder's own connection, while it is open. */
  socket?: WebSocket,
): Promise<boolean> {
  const { stopReceipt, state, watermarks } = await stopAtService(managed, socket);
  const isStopped = state === RecordingState.STOPPED;
  const isCancelled = state === RecordingState.CANCELLED;
  // The upload now sends the missing audio. It needs the data on this device, so return before that data is deleted.
  if (managed.kept.stopRecoveryHandOff && !stopReceipt && !isStopped) return true;

  const { momentId, runId = '' } = managed.kept;
  if (momentId) session.setMoment(momentId);
  session.runId ||= runId;
  if (!isStopped && !isCancelled) return false;
  const { ownerId } = session.options;
  const isAttached =
    isCancelled ||
    ownerId === undefined ||
    (await attachConferenceContinuityMoment(ownerId, managed.id, session.momentId));
  if (!isAttached) return false;
  if (managed.kept.audioIncomplete || watermarks?.fullRecordingRecoveryRequired)
    session.refuseTranscript();
  await managed.discardIfPossible();
  session.callbacks.onEnded();
  return true;
}

/** Represents a stopped recording until the service has accepted its live transcript, or can't accept it. */
export interface RealtimeFinishHandle {
  /** Resolves when the client no longer waits for results of live transcription. */
  wait(): Promise<void>;
  /** Stops waiting for results at once, and closes the connection. */
  destroy(): void;
  /** Returns undefined until the service has created the moment. */
  momentId(): number | undefined;
  /**
   * Whether the service has accepted the live transcript as the final one. If so, the uploaded audio doesn't have to be
   * transcribed again.
   */
  finalized(): boolean;
  transcriptPreview(): string;
}

/** The longest time for which live transcription may delay the saving of a stopped recording. */
const patienceMs = 90_000;
/** How long the client waits for a message of the service before it requests the state. */
const firstCheckMs = 15_000;
const nextCheckMs = 1500;

function sendStop(socket: WebSocket, options: FinishOptions): void {
  const { sessionId, stopSequence, isAudioIncomplete } = options;
  socket.send(
    encodeRealtimeMessage({
      type: TranscribeMessageType.STOP,
      sessionId,
      sequence: stopSequence,
      recordingAudioIncomplete: isAudioIncomplete,
    }),
  );
}

/** Creates the handle, which takes over the socket and the managed recording, and closes both when it ends. */
export function createRealtimeFinishHandle(
  socket: WebSocket | undefined,
  options: FinishOptions,
  callbacks: FinishCallbacks,
): RealtimeFinishHandle {
  const { managed, isStarted, isTerminal } = options;
  const session = new FinishedSession(options, callbacks);
  const ending = new AbortController();
  const ended = new Promise<void>((resolve) =>
    ending.signal.addEventListener('abort', () => resolve()),
  );
  const patience = setTimeout(end, patienceMs);
  /** Ends the delay before the next check. Does nothing during a check. */
  let checkNow = () => {};

  function end(): void {
    if (ending.signal.aborted) return;
    clearTimeout(patience);
    if (socket) {
      socket.onopen = socket.onmessage = socket.onclose = socket.onerror = null;
      socket.close();
    }
    managed?.dispose();
    ending.abort();
  }

  const isListening = () => socket?.readyState === WebSocket.OPEN;

  /** If the recording was deleted elsewhere, there is nothing left to wait for. */
  const follow = (): Promise<boolean> =>
    managed
      ? finishManagedRecording(session, managed, isListening() ? socket : undefined).catch(
          isNotFoundError,
        )
      : followPlainSession(session, isListening());

  const untilNextCheck = (delayMs: number) =>
    new Promise<void>((resolve) => {
      checkNow = resolve;
      setTimeout(resolve, delayMs);
    });

  async function followToEnd(): Promise<void> {
    // A managed recording is stopped by a control. All others are stopped by a STOP message.
    if (isListening() && isStarted && !isTerminal && !managed) {
      sendStop(socket!, options);
      await untilNextCheck(firstCheckMs);
    }
    while (!ending.signal.aborted && !(await follow())) await untilNextCheck(nextCheckMs);
    end();
  }

  if (socket) {
    socket.onopen = socket.onerror = null;
    socket.onclose = () => checkNow();
    socket.onmessage = ({ data }) => {
      const message = decodeRealtimeMessage(data);
      if (message && session.handleMessage(message)) checkNow();
    };
  }
  void followToEnd();

  return {
    wait: () => ended,
    destroy: end,
    momentId: () => session.momentId,
    finalized: () => session.finalization === 'accepted',
    transcriptPreview: () =>
      session.content.segments
        .map(({ text }) => text.trim())
        .filter(Boolean)
        .join(' '),
  };
}
