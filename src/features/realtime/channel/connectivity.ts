/*
 * Ties recovery of the channel to the network and to the user's return: a planned slow recovery
 * runs at once, otherwise a capture that is reconnecting gets a new attempt.
 */
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { channel, channelGuard } from './channel.ts';
import { registerReconnectHandlers } from './reconnectHandlers.ts';
import { reconnectRealtimeNow } from './reconnectNow.ts';
import { runSlowRecovery } from './slowRecovery.ts';
import { runSlowRecoveryNow } from './slowRecoveryPlan.ts';

registerReconnectHandlers({ runSlowRecovery });

/** Connects again as soon as the network is back, or the user returns to the page. */
export function watchRealtimeConnectivity(): void {
  // Replaces an earlier watcher, so that one event doesn't start two attempts.
  channel.connectivity?.abort();
  const watcher = new AbortController();
  channel.connectivity = watcher;
  const isCurrent = channelGuard();
  const listening = { signal: watcher.signal };

  const goOn = () => {
    if (!isCurrent() || channel.isTerminal) return;
    const { transcribeStatus } = useRecorderStore.getState();
    // Checked first, because a planned recovery takes the place of a direct reconnect, whatever
    // the shown status is.
    if (channel.slowRecovery) return runSlowRecoveryNow();
    if (channel.capturePhase === 'capturing' && transcribeStatus === 'reconnecting')
      void reconnectRealtimeNow();
  };
  window.addEventListener(
    'offline',
    () => {
      if (channel.slowRecovery) channel.slowRecovery.isOffline = true;
    },
    listening,
  );
  onFocusOrReconnect(goOn, watcher.signal);
}
