/*
 * Clears the failure counters once audio is known to get through; during a slow recovery, this
 * first takes durable audio beyond the recovery's baseline.
 */
import { showLiveError, showTranscribeStatus } from '#features/recorderState/changes.ts';
import { channel, type SlowRecovery } from './channel.ts';
import { reportRealtimeChannel } from './report.ts';
import { clearSlowRecovery } from './slowRecoveryPlan.ts';

/**
 * Resets the counters of failures, because the service has processed audio. An open socket alone doesn't prove that the
 * connection works.
 */
export function noteRealtimeProgress(): void {
  const { connection, counters, slowRecovery } = channel;
  if (slowRecovery) {
    if (!hasPassedBaseline(slowRecovery)) return;
    // Also clears the progress timer of the recovery, whose timeout would fail the transport.
    clearSlowRecovery();
    showTranscribeStatus('live');
    showLiveError();
    reportRealtimeChannel('slow_recovery_succeeded');
  }
  connection.reconnectAttempts = 0;
  connection.isAttemptInFlight = false;
  counters.automaticRestarts = 0;
}

/**
 * Sequences are compared only within the same generation and segment. From a baseline at sequence
 * 40, a snapshot still at 40 isn't enough, and a missing baseline gives false.
 */
function hasPassedBaseline({ baseline }: SlowRecovery): boolean {
  const { managed, isClockPending } = channel;
  const durable = managed?.snapshot?.watermarks?.durableAudio;
  return (
    baseline !== undefined &&
    !isClockPending &&
    managed?.generation === baseline.generation &&
    durable?.segmentId === baseline.segmentId &&
    durable.sequence > baseline.sequence &&
    durable.mediaEndMs > baseline.mediaEndMs
  );
}
