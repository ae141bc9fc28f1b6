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

/** What the microphone is wanted for. */
export type MicrophoneReason = 'record' | 'dictation' | 'voiceprint' | 'auto';

/** Somebody waits until the user has allowed the microphone in the system's settings, or gives up. */
interface PendingGuard {
  reason: MicrophoneReason;
  settle(outcome: PermissionOutcome): void;
}

let pending: PendingGuard | undefined;
const subscribers = createListeners((failure) =>
  console.error('[microphone] 一个权限状态的订阅者出错，已跳过', failure),
);

function changePending(next: PendingGuard | undefined): void {
  pending = next;
  subscribers.tell();
}

function settlePending(outcome: PermissionOutcome): void {
  const settled = pending;
  if (!settled) return;
  changePending(undefined);
  settled.settle(outcome);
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
    console.error('[microphone] 麦克风权限请求失败，改为引导用户前往系统设置', failure);
  }
  if (!isOurs()) return 'blocked';
  return new Promise((settle) => changePending({ reason, settle }));
});

/**
 * Every capture passes here first. Only "granted" means a microphone; after the other answers the caller stops without
 * a message of its own. Fails if that took too long. Browsers and the desktop shell ask by themselves when the capture opens.
 */
export async function ensureMicrophoneAccess(reason: MicrophoneReason): Promise<PermissionOutcome> {
  const kind = recordingHostKind();
  if (kind === 'web' || kind === 'desktop') return 'granted';
  const askedAt = Date.now();
  const outcome = await passGuard(reason);
  if (outcome === 'granted' && !isStillWanted('goOn', askedAt))
    throw new UserFacingError(t('errors.askedLongAgo'));
  return outcome;
}

/** Calls back whenever somebody starts or stops waiting for the system's settings. */
export const subscribeMicrophoneGuard = subscribers.add;

export const pendingMicrophoneGuard = (): MicrophoneReason | undefined => pending?.reason;

/** Looks whether the user has allowed the microphone meanwhile. */
export async function recheckMicrophoneGuard(): Promise<void> {
  const waiting = pending;
  if (!waiting) return;
  try {
    const snapshot = await readRecordingPermissionSnapshot();
    if (pending === waiting && snapshot.microphone === 'granted') settlePending('granted');
  } catch {
    // Unreadable is not allowed: the question stays open.
  }
}

export const cancelMicrophoneGuard = (): void => settlePending('blocked');

onSessionReset(cancelMicrophoneGuard);
