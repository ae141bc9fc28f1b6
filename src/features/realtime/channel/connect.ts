/*
 * Opens the socket of a live transcription session and connects its events to the channel.
 * `connectRealtime` prepares a managed recording, takes a spare socket or opens a new one, and
 * hands it to `listenTo`. The handlers set there begin the session, pass on messages, and plan
 * another attempt after a close. Guards after the waits and in the handlers stop work for a
 * recording, audio path or socket that has been replaced.
 */
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { decodeRealtimeMessage } from '#features/continuity/messages.ts';
import { attach } from '#features/continuity/steps/attach.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { isSocketCongested } from '../audio/socketReadiness.ts';
import { saveChannelCheckpoint } from '../checkpoints/saveChannelCheckpoint.ts';
import { handleRealtimeServerMessage } from '../events/handleServerMessage.ts';
import { beginOnSocket } from './beginOnSocket.ts';
import { channel, channelGuard } from './channel.ts';
import { registerReconnectHandlers } from './reconnectHandlers.ts';
import { CONNECTION_LOST, planRealtimeReconnect } from './reconnects.ts';
import { reportRealtimeChannel } from './report.ts';
import { dropSocket, markResendPoint } from './socket.ts';
import { openTranscribeStream, takeSpareSocket } from './spareSocket.ts';
import { endRealtimeTranscription } from './transcriptionLoss.ts';

const handshakeLimitMs = 10_000;

/** Opens the socket of the session. If this fails, plans another attempt. */
export async function connectRealtime(): Promise<void> {
  if (!navigator.onLine) return planRealtimeReconnect(CONNECTION_LOST);
  const isCurrent = channelGuard();
  try {
    await openTranscribeSocket();
  } catch (failure) {
    if (!isCurrent()) return;
    reportRealtimeChannel('connect_failed', { error: String((failure as Error)?.message) });
    // If the moment of the recording was deleted, another attempt would fail, too. The recording continues without live
    // transcription.
    const isDeleted = channel.managed !== undefined && isNotFoundError(failure);
    if (isDeleted && isRecording(useRecorderStore.getState()))
      return endRealtimeTranscription(t('errors.recordingDeleted'));
    planRealtimeReconnect(CONNECTION_LOST);
  }
}

registerReconnectHandlers({ openSocket: connectRealtime });

async function openTranscribeSocket(): Promise<void> {
  const { audio, connection, managed, session } = channel;
  // `isConnecting` covers the time before `connection.socket` is set, so two attempts can't open a
  // socket each.
  if (connection.socket || connection.isConnecting) return;
  const isSameRecording = channelGuard();
  // Stricter than `isSameRecording`: a new socket is also useless if the audio path was replaced
  // or capturing has ended.
  const isCurrent = () =>
    isSameRecording() && channel.audio === audio && channel.capturePhase === 'capturing';
  connection.isConnecting = true;
  let socket: WebSocket;
  try {
    if (managed) await prepareTransport(managed, isCurrent);
    if (!isCurrent()) return;
    channel.snapshots.reset(managed?.snapshot);
    const { traceId } = session;
    socket = (await takeSpareSocket(traceId)) ?? (await openTranscribeStream(traceId));
  } finally {
    // Uses the weaker guard, because the flag must also be cleared when only the audio path has
    // changed. Otherwise it would block later attempts for the same recording.
    if (isSameRecording()) connection.isConnecting = false;
  }
  // Capturing may have ended while the socket was being opened. No handlers are set then, so close
  // the socket here.
  if (isCurrent()) listenTo(socket, isSameRecording);
  else socket.close();
}

/**
 * Prepares a managed recording for a new socket. If it had a socket before, attaches it again and restores its
 * position.
 */
async function prepareTransport(
  managed: ManagedRecording,
  isCurrent: () => boolean,
): Promise<void> {
  const { connection, counters, session } = channel;
  managed.transportGeneration = 0n;
  // Makes a page read that is still running discard its result, which belongs to the old position.
  connection.pageRead = undefined;
  connection.sentSequence = 0n;
  channel.queue = [];
  // If START was never sent, there is no earlier session to attach to.
  if (!counters.isEstablished) return;
  await attach(managed);
  if (!isCurrent()) return;
  await managed.sound.restorePosition();
  if (!isCurrent()) return;
  // Numbering continues from the stored position: if it is 41, `nextAudioSequence` returns 42 for
  // the next frame.
  session.audioSequence = managed.kept.transportSequence;
  // `receive` drops messages up to this number, so with the old value it would ignore a new socket
  // whose numbers start again.
  session.serverSequence = 0n;
}

function listenTo(socket: WebSocket, isSameRecording: () => boolean): void {
  const { connection } = channel;
  connection.socket = socket;
  connection.isBlocked = true;
  const isCurrent = () => connection.socket === socket && isSameRecording();
  connection.handshakeTimer = setTimeout(() => {
    // Closing is enough here, because the close event then runs `onclose`, which plans the next
    // attempt.
    if (!isCurrent() || socket.readyState !== WebSocket.CONNECTING) return;
    reportRealtimeChannel('handshake_timeout');
    socket.close();
  }, handshakeLimitMs);

  const open = () => {
    clearTimeout(connection.handshakeTimer);
    connection.isBlocked = false;
    // `open` can run a second time through `deferredOpen`, when the first frame arrives, so the
    // state is checked again.
    if (!isCurrent() || channel.capturePhase !== 'capturing') return socket.close();
    // START contains the position of the first frame, so wait for that frame.
    if (channel.counters.audioOffsetMs === undefined) connection.deferredOpen = open;
    else beginOnSocket(socket);
  };
  socket.onopen = open;
  socket.onmessage = ({ data }) => {
    if (isCurrent()) receive(data, socket);
  };
  socket.onclose = ({ code = CONNECTION_LOST, reason, wasClean }) => {
    // A socket that the connection no longer refers to plans no further attempt when it closes.
    if (!isCurrent()) return;
    markResendPoint();
    dropSocket();
    reportRealtimeChannel('close', { code, reason: reason || null, was_clean: wasClean });
    // In a managed recording, the close code doesn't influence the plan. Otherwise the code is
    // passed on.
    planRealtimeReconnect(channel.managed ? CONNECTION_LOST : code);
  };
  // A socket that was opened in advance may have fired `open` before this handler was set, so call the handler now.
  if (socket.readyState === WebSocket.OPEN) open();
}

function receive(data: unknown, socket: WebSocket): void {
  const message = decodeRealtimeMessage(data);
  if (!message) return;
  const { counters, queue, session } = channel;
  if (message.sequence > 0n) {
    // Skips repeated and older messages: after number 7, another 7 or a 5 is ignored, and 8 is
    // applied. Messages with the number 0 bypass this check and don't change the stored number.
    if (message.sequence <= session.serverSequence) return;
    session.serverSequence = message.sequence;
    // The connection works again, so no earlier frames have to be sent again.
    if (queue.length === 0 && !isSocketCongested(socket)) counters.resendMarker = undefined;
  }
  handleRealtimeServerMessage(message);
  saveChannelCheckpoint();
}
