import { isStillWanted } from '#base/isStillWanted.ts';
import { t } from '#i18n/texts.ts';
import { UserFacingError } from '../userFacingError.ts';
import { createListeners } from '#base/listeners.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { permissionConfirmTexts } from './permissions.ts';
import { readRecordingPermissionSnapshot } from './permissionSnapshot.ts';
import { hasMicrophoneAccess, type PermissionOutcome } from './permissionStates.ts';
import { recordingHostKind } from './recordingHost.ts';
import { requestMicrophonePermission } from './requestPermission.ts';

/** What the microphone is needed for. */
export type MicrophoneReason = 'record' | 'dictation' | 'voiceprint' | 'auto';

/** A capture that waits until the user allows the microphone in the system settings, or cancels. */
interface PendingGuard {
  reason: MicrophoneReason;
  settle(outcome: PermissionOutcome): void;
}

let pending: PendingGuard | undefined;
const subscribers = createListeners((failure) =>
  console.error('[microphone] A listener for the permission failed', failure),
);

function changePending(next: PendingGuard | undefined): void {
  pending = next;
  subscribers.tell();
}

function settlePending(outcome: PermissionOutcome): void {
  const answered = pending;
  if (!answered) return;
  changePending(undefined);
  answered.settle(outcome);
}

async function requestMicrophone(): Promise<PermissionOutcome> {
  const snapshot = await readRecordingPermissionSnapshot();
  if (hasMicrophoneAccess(snapshot)) return 'granted';
  if (snapshot.microphone === 'denied') return 'blocked';
  const texts = permissionConfirmTexts('microphone', snapshot.storageLocation);
  return (await requestMicrophonePermission(texts)).outcome;
}

const passGuard = sessionFlight(async (reason: MicrophoneReason): Promise<PermissionOutcome> => {
  const isOurs = sessionGuard();
  try {
    const outcome = await requestMicrophone();
    if (outcome !== 'blocked') return outcome;
  } catch (failure) {
    console.error(
      '[microphone] The permission request failed, so the user is asked to open the system settings',
      failure,
    );
  }
  if (!isOurs()) return 'blocked';
  return new Promise((settle) => changePending({ reason, settle }));
});

/**
 * Asks for the permission to use the microphone. Call this before every capture, and stop without a message unless the
 * result is "granted".
 */
export async function ensureMicrophoneAccess(reason: MicrophoneReason): Promise<PermissionOutcome> {
  const kind = recordingHostKind();
  if (kind === 'web' || kind === 'desktop') return 'granted';
  const askedAt = Date.now();
  const outcome = await passGuard(reason);
  if (outcome === 'granted' && !isStillWanted('continue', askedAt))
    throw new UserFacingError(t('errors.askedLongAgo'));
  return outcome;
}

/** Adds a listener that is called when a capture starts or stops waiting for the permission in the system settings. */
export const subscribeMicrophoneGuard = subscribers.add;

export const pendingMicrophoneGuard = (): MicrophoneReason | undefined => pending?.reason;

/** Checks whether the user has allowed the microphone in the system settings. */
export async function recheckMicrophoneGuard(): Promise<void> {
  const waiting = pending;
  if (!waiting) return;
  try {
    const snapshot = await readRecordingPermissionSnapshot();
    if (pending === waiting && snapshot.microphone === 'granted') settlePending('granted');
  } catch {
    // If the permission can't be read, keep waiting.
  }
}

export const cancelMicrophoneGuard = (): void => settlePending('blocked');

onSessionReset(cancelMicrophoneGuard);
