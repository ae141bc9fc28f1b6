import { restartable } from '#base/restartable.ts';
import { callHarmonyHost, onHarmonyInterruption } from '#hosts/harmony.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/** The state of the recorder, by which the host decides whether the page may run in the background. */
export interface Lease {
  /** Set while the microphone is being recorded. */
  active: boolean;
  /** Set while a recording is being saved. */
  finishing: boolean;
}

const noLease: Lease = { active: false, finishing: false };

let requested = noLease;
let isPageGone = false;

interface HostConnection {
  /** The subscription to interruptions. It ends by itself when the user leaves the page. */
  subscription?: object;
  /** The last lease that the host has accepted, as JSON. */
  lease?: string;
}

/** Replaced when the user leaves the page, so that no earlier call counts after their return. */
let connection: HostConnection = {};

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
  const host = connection;
  if (!isPageGone) {
    host.subscription ??= await onHarmonyInterruption(pauseForInterruption).catch(
      report('harmony_lifecycle_failed'),
    );
    if (!host.subscription) return;
  }
  const lease = currentLease();
  const text = JSON.stringify(lease);
  if (text === host.lease) return;
  await callHarmonyHost('setRecordingState', { ...lease }).then(
    () => void (host.lease = text),
    report('harmony_lease_failed'),
  );
});

function pauseForInterruption(): void {
  const { phase, resuming, pauseRecording } = useRecorderStore.getState();
  if (phase === 'recording' || resuming)
    pauseRecording(RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION);
  synchronize();
}

/** Gives up the lease while the page is in the browser's back/forward cache. */
function followPage({ type }: Event): void {
  isPageGone = type === 'pagehide';
  if (isPageGone) connection = {};
  synchronize();
}

/** Requests a lease from the HarmonyOS host, and pauses the recording when the host interrupts it. */
export function requestHarmonyLease(lease: Lease): void {
  requested = lease;
  // Adding the same listener again has no effect.
  window.addEventListener('pagehide', followPage);
  window.addEventListener('pageshow', followPage);
  synchronize();
}
