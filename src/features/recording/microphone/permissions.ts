/*
 * Requests recording permissions and opens the system's settings in the way that the host offers:
 * the Harmony bridge, the desktop adapter, the phone's keep-alive plugin, or none in a browser. A
 * request ends with an outcome and a snapshot read through the microphone engine, so an engine
 * must be registered first, even where nothing has to be asked.
 */
import { t, type TextValues } from '#texts/texts.ts';
import { buildConfig } from '#base/buildConfig.ts';
import { getRecordingPermissionsAdapter } from '#hosts/desktop/permissions.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { callHarmonyHost, isHarmonyHost } from '#hosts/harmony.ts';
import {
  getMobilePlugin,
  type PermissionAnswer,
  type PermissionConfirmTexts,
} from '#hosts/mobile.ts';
import { microphoneEngine } from './engine.ts';
import {
  isUsable,
  type PermissionKind,
  type PermissionRequestResult,
  type RecordingHostKind,
  type RecordingPermissionSnapshot,
  type PermissionState,
} from './permissionStates.ts';

/** How long a browser may take to tell its permission, and to open a microphone that only proves that there is one. */
export const permissionQueryLimit = 1500;
export const microphoneProbeLimit = 10_000;

export function recordingHostKind(): RecordingHostKind {
  // The host checks take precedence over the build target: a `shell` build counts as `android`
  // only if neither of them matches.
  if (isHarmonyHost()) return 'harmony';
  if (isDesktopHost()) return 'desktop';
  return buildConfig.target === 'shell' ? 'android' : 'web';
}

/**
 * Browsers ask anew for each `getDisplayMedia` capture, so the method's presence means `prompt`,
 * never `granted`.
 */
export const browserSystemAudioState = (): PermissionState =>
  typeof navigator.mediaDevices?.getDisplayMedia === 'function' ? 'prompt' : 'unsupported';

/** What the mobile shell says before the system asks. */
export function permissionConfirmTexts(
  kind: PermissionKind,
  location: string | null = null,
): PermissionConfirmTexts {
  // The name completes the key, so `title` reads `record.permission.confirm.title`. The body uses
  // the permission kind as its name, and a null location becomes an empty string.
  const text = (name: 'title' | 'confirm' | 'cancel' | PermissionKind, values?: TextValues) =>
    t(`record.permission.confirm.${name}`, values);
  return {
    title: text('title'),
    body: text(kind, { location: location ?? '' }),
    confirmText: text('confirm'),
    cancelText: text('cancel'),
  };
}

/**
 * `requestStorage` is not in this list, so `requestStoragePermission` checks for it before the
 * call.
 */
export const getRecordingKeepAlivePlugin = () =>
  getMobilePlugin('RecordingKeepAlive', [
    'requestMicrophone',
    'requestNotifications',
    'openSettings',
    'getStatus',
  ]);

export const getAndroidSystemAudioPlugin = () =>
  getMobilePlugin('SystemAudio', ['start', 'stop', 'acknowledge', 'addListener']);

async function readSnapshot(): Promise<RecordingPermissionSnapshot> {
  return (await microphoneEngine()).readRecordingPermissionSnapshot();
}

/** Takes the shell's answer where it is one; else the permission itself tells how the request ended. */
export async function settlePermissionOutcome(
  answer: PermissionAnswer,
  kind: PermissionKind,
): Promise<PermissionRequestResult> {
  // Callers await the plugin before they call this function, so the snapshot is read after the
  // user has answered.
  const snapshot = await readSnapshot();
  const outcome = answer?.outcome;
  if (outcome === 'granted' || outcome === 'blocked' || outcome === 'dismissed')
    return { snapshot, outcome };
  // Without a known outcome, a usable permission gives `granted` and any other state `blocked`.
  // `dismissed` can only come from the shell.
  return { snapshot, outcome: isUsable(snapshot[kind]) ? 'granted' : 'blocked' };
}

export async function requestNotificationPermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  // Other hosts are not asked about notifications and count as `granted`.
  if (recordingHostKind() !== 'android')
    return { snapshot: await readSnapshot(), outcome: 'granted' };
  const plugin = getRecordingKeepAlivePlugin();
  if (!plugin) return { snapshot: await readSnapshot(), outcome: 'blocked' };
  return settlePermissionOutcome(await plugin.requestNotifications(texts), 'notifications');
}

export async function requestStoragePermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  const plugin = recordingHostKind() === 'android' ? getRecordingKeepAlivePlugin() : undefined;
  // A host or shell that cannot ask for storage counts as `granted`, whereas a missing plugin
  // means `blocked` for notifications on `android`.
  if (!plugin?.requestStorage) return { snapshot: await readSnapshot(), outcome: 'granted' };
  return settlePermissionOutcome(await plugin.requestStorage(texts), 'storage');
}

/** Leads to the place in the system's settings; false where the host knows no such way. */
export async function openPermissionSettings(
  kind: 'microphone' | 'system-audio' = 'microphone',
): Promise<boolean> {
  // Only the desktop adapter receives `kind`; Harmony and Android are called without it.
  switch (recordingHostKind()) {
    case 'harmony':
      await callHarmonyHost('openSettings');
      return true;
    case 'android': {
      const plugin = getRecordingKeepAlivePlugin();
      await plugin?.openSettings();
      // Without the plugin, the call above does nothing, and the result is false.
      return plugin !== undefined;
    }
    case 'desktop':
      return (await getRecordingPermissionsAdapter()?.openSettings(kind)) ?? false;
    case 'web':
      return false;
  }
}
