import { singleFlight } from '#base/singleFlight.ts';
import { untilVisible } from '#base/untilSeen.ts';
import type { MobilePlugins, NativeRecorderSession } from '#hosts/mobile.ts';
import { answerOfPhone, chunkMs, getNativeRecorderPlugin } from './recorderPlugin.ts';
import { readNativeSessionMetadata, restoreNativeSessionMetadata } from './sessionMetadata.ts';

/**
 * Whether the phone's recorder may still be running for a page that was lost. Once this page uses the recorder itself,
 * its own recording must not be ended.
 */
let mayRunForLostPage = true;

interface RecordingEnd {
  /** How much has been recorded, without pauses. */
  recordedMs: number;
  /** When this page stopped the running recorder, in milliseconds since the epoch. Undefined if it wasn't running. */
  stoppedAt?: number;
  /** The earliest possible end, in milliseconds since the epoch. Pauses may have delayed the real end. */
  earliestEnd: number;
}

/** Where the phone's sound of each lost recording ends, by idempotency key. */
const ends = new Map<string, RecordingEnd>();

/** Returns where the phone's sound of a lost recording ends. Wait for `endLostRecording` first. */
export const endOnPhone = (idempotencyKey: string): RecordingEnd | undefined =>
  ends.get(idempotencyKey);

/** Stops the session if it is still running, and notes its end. Later, the phone no longer has the session. */
async function endSession(
  plugin: MobilePlugins['NativeRecorder'],
  { sessionId, active, state, durationMs, lastSeq }: NativeRecorderSession,
): Promise<void> {
  const stopped = active ? await answerOfPhone(plugin.stop()) : undefined;
  const metadata = readNativeSessionMetadata(sessionId);
  if (!metadata) return;
  // The length of a killed session is only known from its chunks.
  const knownMs = state === 'stopped' ? durationMs : lastSeq * chunkMs;
  const sessionMs = stopped?.durationMs ?? knownMs;
  const { idempotencyKey, recordedEarlierMs = 0, startedAt = '' } = metadata;
  const recordedMs = recordedEarlierMs + sessionMs;
  if (recordedMs <= (ends.get(idempotencyKey)?.recordedMs ?? 0)) return;
  const wasRecording = active && state === 'recording';
  ends.set(idempotencyKey, {
    recordedMs,
    stoppedAt: wasRecording ? Date.now() : undefined,
    earliestEnd: (Date.parse(startedAt) || 0) + sessionMs,
  });
}

async function endSessionsOfLostPage(): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (!mayRunForLostPage || typeof plugin?.listSessions !== 'function') return;
  // If the system reloads the page while the phone is locked, the phone must continue to record until the user is back.
  await untilVisible();
  await restoreNativeSessionMetadata();
  const { sessions } = await answerOfPhone(plugin.listSessions());
  if (!mayRunForLostPage) return;
  for (const session of sessions) await endSession(plugin, session);
  mayRunForLostPage = false;
}

/** Ends a recording whose page was lost, because the phone's recorder would continue without the page. */
export const endLostRecording = singleFlight(() =>
  endSessionsOfLostPage().catch((failure) =>
    console.error('[native-recorder] could not end the recording of a lost page', failure),
  ),
);

/**
 * Reserves the phone's recorder for this page. If an earlier page was closed while it recorded, ends that recording
 * first, because the phone continues it without the page.
 */
export async function takePhoneRecorder(): Promise<void> {
  await endLostRecording();
  mayRunForLostPage = false;
}
