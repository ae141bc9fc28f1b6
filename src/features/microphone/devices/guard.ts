import { isStillWanted } from '#base/isStillWanted.ts';
import { createListeners } from '#base/listeners.ts';
import { t } from '#i18n/texts.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { UserFacingError } from '../userFacingError.ts';
import { permissionConfirmTexts } from './permissions.ts';
import { readRecordingPermissionSnapshot } from './permissionSnapshot.ts';
import { hasMicrophoneAccess, type PermissionOutcome } from './permissionStates.ts';
import { recordingHostKind } from './recordingHost.ts';
import { requestMicrophonePermission } from './requestPermission.ts';

/** What the microphone is needed for. */
export type MicrophoneReason = 'record' | 'dictation' | 'voiceprint' | 'auto';

/** A capture that waits until the user allows the microphone in the system settings, or cancels. */
interface WaitingCapture {
  reason: MicrophoneReason;
  answer(outcome: PermissionOutcome): void;
}

let waitingCapture: WaitingCapture | undefined;
const subscribers = createListeners((failure) =>
  console.error('[microphone] A listener for the permission failed', failure),
);

function setWaitingCapture(next: WaitingCapture | undefined): void {
  waitingCapture = next;
  subscribers.tell();
}

function answerWaitingCapture(outcome: PermissionOutcome): void {
  const capture = waitingCapture;
  if (!capture) return;
  setWaitingCapture(undefined);
  capture.answer(outcome);
}

async function requestMicrophone(): Promise<PermissionOutcome> {
  const snapshot = await readRecordingPermissionSnapshot();
  if (hasMicrophoneAccess(snapshot)) return 'granted';
  if (snapshot.microphone === 'denied') return 'blocked';
  const texts = permissionConfirmTexts('microphone', snapshot.storageLocation);
  return (await requestMicrophonePermission(texts)).outcome;
}

/** Asks for the permission. If the phone refuses it, waits until the user allows it in the system settings, or cancels. */
const requestOrAwaitAccess = sessionFlight(
  async (reason: MicrophoneReason): Promise<PermissionOutcome> => {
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
    return new Promise((answer) => setWaitingCapture({ reason, answer }));
  },
);

/**
 * Asks for the permission to use the microphone. Call this before every capture, and stop without a message unless the
 * result is "granted".
 */
export async function ensureMicrophoneAccess(reason: MicrophoneReason): Promise<PermissionOutcome> {
  const kind = recordingHostKind();
  if (kind === 'web' || kind === 'desktop') return 'granted';
  const askedAt = Date.now();
  const outcome = await requestOrAwaitAccess(reason);
  if (outcome === 'granted' && !isStillWanted('continue', askedAt))
    throw new UserFacingError(t('errors.askedLongAgo'));
  return outcome;
}

/** Adds a listener that is called when a capture starts or stops waiting for the permission in the system settings. */
export const subscribeMicrophoneGuard = subscribers.add;

export const pendingMicrophoneGuard = (): MicrophoneReason | undefined => waitingCapture?.reason;

/** Checks whether the user has allowed the microphone in the system settings. */
export async function recheckMicrophoneGuard(): Promise<void> {
  const waiting = waitingCapture;
  if (!waiting) return;
  try {
    const snapshot = await readRecordingPermissionSnapshot();
    if (waitingCapture === waiting && snapshot.microphone === 'granted')
      answerWaitingCapture('granted');
  } catch {
    // If the permission can't be read, keep waiting.
  }
}

export const cancelMicrophoneGuard = (): void => answerWaitingCapture('blocked');

onSessionReset(cancelMicrophoneGuard);
