import { restartable } from '#base/restartable.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { callHarmonyHost, onHarmonyInterruption } from '#hosts/harmony.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

/** The state of the recorder, by which the host decides whether the page may run in the background. */
export interface Lease {
  /** Set while the microphone is being recorded. */
  active: boolean;
  /** Set while a recording is being saved. */
  finishing: boolean;
}

const noLease: Lease = { active: false, finishing: false };

/** The last requested lease. It is sent again when the user returns to the page. */
let requested = noLease;

/**
 * What the host knows of this page: the subscription to interruptions, and the last lease that the host has accepted.
 * Undefined while the page is in the browser's back/forward cache, because the page gives up both on `pagehide`.
 */
let page: { subscription?: object; accepted?: Lease } | undefined = {};

const report =
  (event: string) =>
  (failure: unknown): undefined => {
    reportClientErrorThrottled('recording-keepalive', event, { cause: String(failure) });
  };

function neededLease(): Lease {
  const { phase } = useRecorderStore.getState();
  return {
    active: requested.active && phase !== 'paused',
    finishing: requested.finishing || phase === 'stopping',
  };
}

/** Sends the lease to the host. Returns true if the host has accepted it. */
const send = (lease: Lease): Promise<boolean | undefined> =>
  callHarmonyHost('setRecordingState', { ...lease }).then(
    () => true,
    report('harmony_lease_failed'),
  );

/** Listens for interruptions first, and then sends the lease if it has changed. */
const synchronize = restartable(async () => {
  const current = page;
  if (!current) return send(noLease);
  current.subscription ??= await onHarmonyInterruption(pauseForInterruption).catch(
    report('harmony_lifecycle_failed'),
  );
  // If the user has left the page meanwhile, `followPage` has started this function again.
  if (!current.subscription || current !== page) return;
  const lease = neededLease();
  const { accepted } = current;
  if (lease.active === accepted?.active && lease.finishing === accepted.finishing) return;
  if (await send(lease)) current.accepted = lease;
});

function pauseForInterruption(): void {
  const { phase, resuming, pauseRecording } = useRecorderStore.getState();
  if (phase === 'recording' || resuming)
    pauseRecording(RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION);
  synchronize();
}

/** Gives up the lease while the page is in the browser's back/forward cache. */
function followPage({ type }: Event): void {
  if (type === 'pagehide') page = undefined;
  else page ??= {};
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
