import { showTranscribeStatus } from '#features/recorderState/changes.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isRetryableCloseCode, streamRetryDelay } from '#transport/streams/streamRetry.ts';
import { channel, channelGuard, isTranscribing } from './channel.ts';
import { reconnectHandlers } from './reconnectHandlers.ts';
import { reportRealtimeChannel } from './report.ts';
import { cancelReconnect, dropSocket, markResendPoint } from './socket.ts';
import { failRealtimeTransport } from './transcriptionLoss.ts';

/** The close code of a connection that broke without a closing message. */
export const CONNECTION_LOST = 1006;

const maxReconnects = 2;
/** This delay is short, because the user is waiting to speak. */
const longestStartDelayMs = 3000;

/**
 * Whether a start is continuing an earlier recording. Such a start has its own timeout, so the number of attempts isn't
 * limited here.
 */
const isContinuingEarlier = (): boolean => {
  const { phase, resumeStage = 'preparing' } = useRecorderStore.getState();
  return phase === 'starting' && resumeStage !== 'preparing';
};

/** Plans another attempt after a lost connection, or gives up. */
export function planRealtimeReconnect(closeCode: number, delay?: number): void {
  const { connection, slowRecovery } = channel;
  if (!isTranscribing()) return;
  markResendPoint();
  if (slowRecovery) {
    if (!navigator.onLine) slowRecovery.isOffline = true;
    return failRealtimeTransport();
  }
  if (!navigator.onLine) return waitForNetwork();
  if (connection.socket || connection.isConnecting) return;

  connection.isAttemptInFlight = false;
  const { reconnectAttempts } = connection;
  const isContinuing = isContinuingEarlier();
  const mayRetry =
    isRetryableCloseCode(closeCode) && (isContinuing || reconnectAttempts < maxReconnects);
  reportRealtimeChannel('plan', { close_code: closeCode, action: mayRetry ? 'retry' : 'give_up' });
  if (!mayRetry) return failRealtimeTransport();

  showTranscribeStatus('reconnecting');
  const isCurrent = channelGuard();
  cancelReconnect();
  const retryDelay = streamRetryDelay(reconnectAttempts);
  const usualDelay = isContinuing ? Math.min(retryDelay, longestStartDelayMs) : retryDelay;
  connection.reconnectTimer = setTimeout(() => {
    connection.reconnectTimer = undefined;
    if (!isCurrent() || !isTranscribing() || !navigator.onLine) return;
    connection.reconnectAttempts += 1;
    connection.isAttemptInFlight = true;
    void reconnectHandlers.openSocket();
  }, delay ?? usualDelay);
}

/**
 * Waits until `watchRealtimeConnectivity` notices that the network is back. An attempt that failed because the device
 * went offline doesn't count.
 */
function waitForNetwork(): void {
  const { connection } = channel;
  if (connection.isAttemptInFlight && connection.reconnectAttempts > 0)
    connection.reconnectAttempts -= 1;
  connection.isAttemptInFlight = false;
  cancelReconnect();
  showTranscribeStatus('reconnecting');
}

/** Replaces the socket with a new one. */
export function forceRealtimeReconnect(): void {
  if (!isTranscribing()) return;
  markResendPoint();
  dropSocket();
  channel.counters.backpressureSince = 0;
  showTranscribeStatus('reconnecting');
  planRealtimeReconnect(CONNECTION_LOST);
}
