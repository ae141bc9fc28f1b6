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
let lastSent = '';
let isSending = false;
let subscription: { remove(): Promise<void> } | undefined;
let isSubscribing = false;
let isFollowingPage = false;
let isPageGone = false;
/** Grows whenever the page goes or comes back: what was begun before is void. */
let epoch = 0;

const report = (event: string) => (failure: unknown) =>
  reportClientErrorThrottled('recording-keepalive', event, { cause: String(failure) });

function currentLease(): Lease {
  if (isPageGone) return noLease;
  const { phase } = useRecorderStore.getState();
  return {
    active: requested.active && phase !== 'paused',
    finishing: requested.finishing || phase === 'stopping',
  };
}

async function pushLease(): Promise<void> {
  const lease = currentLease();
  const text = JSON.stringify(lease);
  if (isSending || text === lastSent) return;
  isSending = true;
  try {
    await callHarmonyHost('setRecordingState', { ...lease });
    lastSent = text;
  } catch (failure) {
    report('harmony_lease_failed')(failure);
  }
  isSending = false;
  if (JSON.stringify(currentLease()) !== text) await pushLease();
}

function pauseForInterruption(): void {
  const { phase, resuming, pauseRecording } = useRecorderStore.getState();
  if (phase === 'recording' || resuming)
    pauseRecording(RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION);
  void pushLease();
}

async function subscribe(): Promise<void> {
  if (isSubscribing) return;
  isSubscribing = true;
  const begun = epoch;
  try {
    const added = await onHarmonyInterruption(pauseForInterruption);
    if (begun === epoch) subscription = added;
    else await added.remove();
  } catch (failure) {
    report('harmony_lifecycle_failed')(failure);
  }
  isSubscribing = false;
  if (begun !== epoch && !isPageGone) await subscribe();
  else if (subscription) await pushLease();
}

function leavePage(): void {
  isPageGone = true;
  epoch += 1;
  subscription?.remove().catch(report('harmony_lifecycle_failed'));
  subscription = undefined;
  void pushLease();
}

function returnToPage(): void {
  if (!isPageGone) return;
  isPageGone = false;
  epoch += 1;
  lastSent = '';
  void subscribe();
}

/** Tells the HarmonyOS host what the recorder does, and pauses when the host interrupts it. */
export function requestHarmonyLease(lease: Lease): void {
  requested = lease;
  if (isPageGone) return;
  if (!isFollowingPage) {
    isFollowingPage = true;
    window.addEventListener('pagehide', leavePage);
    window.addEventListener('pageshow', returnToPage);
  }
  void (subscription ? pushLease() : subscribe());
}
