import { restartable } from '#base/restartable.ts';
import { callHarmonyHost, onHarmonyInterruption } from '#hosts/harmony.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** What a host must know to let the page run on in the background. */
export interface Lease {
  /** The microphone is recorded. */
  active: boolean;
  /** What was recorded is not saved yet. */
  finishing: boolean;
}

const noLease: Lease = { active: false, finishing: false };

let requested = noLease;
let isPageGone = false;
let subscription: { remove(): Promise<void> } | undefined;
/** The lease that the host has taken, as JSON. */
let sentLease = '';

const report =
  (event: string) =>
  (failure: unknown): undefined => {
    reportClientErrorThrottled('recording-keepalive', event, { cause: String(failure) });
  };

function currentLease(): Lease {
  if (isPageGone) return noLease;
  const { phase } = useRecorderStore.getState();
  return {
    active: requested.active && phase !== 'paused',
    finishing: requested.finishing || phase === 'stopping',
  };
}

/** Listens for interruptions first, and then sends the lease if it has changed. */
const synchronize = restartable(async () => {
  if (isPageGone) {
    subscription?.remove().catch(report('harmony_lifecycle_failed'));
    subscription = undefined;
  } else {
    subscription ??= await onHarmonyInterruption(pauseForInterruption).catch(
      report('harmony_lifecycle_failed'),
    );
    if (!subscription) return;
  }
  const lease = currentLease();
  const text = JSON.stringify(lease);
  if (text === sentLease) return;
  await callHarmonyHost('setRecordingState', { ...lease }).then(
    () => void (sentLease = text),
    report('harmony_lease_failed'),
  );
});

function pauseForInterruption(): void {
  const { phase, resuming, pauseRecording } = useRecorderStore.getState();
  if (phase === 'recording' || resuming)
    pauseRecording(RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION);
  synchronize();
}

/** Gives the lease back while the page is in the browser's cache. */
function followPage({ type }: Event): void {
  isPageGone = type === 'pagehide';
  sentLease = '';
  synchronize();
}

/** Tells the HarmonyOS host what the recorder does, and pauses when the host interrupts it. */
export function requestHarmonyLease(lease: Lease): void {
  requested = lease;
  // Adding the same listener again has no effect.
  window.addEventListener('pagehide', followPage);
  window.addEventListener('pageshow', followPage);
  synchronize();
}
