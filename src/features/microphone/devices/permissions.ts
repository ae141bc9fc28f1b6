/*
 * Asks for the notification and storage permissions through the mobile plugin and opens the
 * system's permission settings. The request functions take texts, as built by
 * `permissionConfirmTexts`, and pass the plugin's answer to `settlePermissionOutcome`, which adds
 * a fresh snapshot. Where there is nothing to ask for, they report "granted" without asking. A
 * rejected plugin call isn't caught here and reaches the caller.
 */
import { getRecordingPermissionsAdapter } from '#hosts/desktop/permissions.ts';
import { callHarmonyHost } from '#hosts/harmony.ts';
import type { PermissionAnswer, PermissionConfirmTexts } from '#hosts/mobile.ts';
import { t, type TextValues } from '#i18n/texts.ts';
import { readRecordingPermissionSnapshot } from './permissionSnapshot.ts';
import { isUsable, type PermissionKind, type PermissionRequestResult } from './permissionStates.ts';
import { getRecordingKeepAlivePlugin, recordingHostKind } from './recordingHost.ts';

/** Returns the texts with which the mobile application explains a permission, before the system asks for it. */
export function permissionConfirmTexts(
  kind: PermissionKind,
  location?: string,
): PermissionConfirmTexts {
  // The permission kind is also the last part of the text key: "storage" reads
  // `record.permission.confirm.storage`. A new kind therefore needs a text of that name.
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
 * Returns the outcome that the mobile application has reported. If it has reported none, the permission is read again.
 */
export async function settlePermissionOutcome(
  answer: PermissionAnswer,
  kind: PermissionKind,
): Promise<PermissionRequestResult> {
  // Read after the request and even if an outcome was reported, because callers get the new state
  // along with it.
  const snapshot = await readRecordingPermissionSnapshot();
  const outcome = answer?.outcome;
  // Any other value counts as no report, and the snapshot decides. With "granted" or "unsupported"
  // the outcome is "granted"; with "prompt", "denied" or "unknown" it is "blocked".
  if (outcome === 'granted' || outcome === 'blocked' || outcome === 'dismissed')
    return { snapshot, outcome };
  return { snapshot, outcome: isUsable(snapshot[kind]) ? 'granted' : 'blocked' };
}

export async function requestNotificationPermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  // Other hosts don't ask for notifications before a recording, so a caller may go on there.
  if (recordingHostKind() !== 'android')
    return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'granted' };
  const plugin = getRecordingKeepAlivePlugin();
  // On a phone the plugin is the only way to ask, so without it the outcome is "blocked".
  if (!plugin) return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'blocked' };
  return settlePermissionOutcome(await plugin.requestNotifications(texts), 'notifications');
}

export async function requestStoragePermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  const plugin = recordingHostKind() === 'android' ? getRecordingKeepAlivePlugin() : undefined;
  // `requestStorage` isn't among the methods that `getRecordingKeepAlivePlugin` names, so it is
  // checked separately. A phone without it has no storage permission to ask for, which counts as
  // "granted".
  if (!plugin?.requestStorage)
    return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'granted' };
  return settlePermissionOutcome(await plugin.requestStorage(texts), 'storage');
}

/** Opens the system settings for a permission. Returns false if the host can't do that. */
export async function openPermissionSettings(
  kind: 'microphone' | 'system-audio' = 'microphone',
): Promise<boolean> {
  switch (recordingHostKind()) {
    case 'harmony':
      await callHarmonyHost('openSettings');
      return true;
    case 'android': {
      // Without the plugin nothing is opened and the result is `false`.
      const plugin = getRecordingKeepAlivePlugin();
      await plugin?.openSettings();
      return plugin !== undefined;
    }
    case 'desktop':
      // Only the desktop uses `kind`. A missing adapter gives `undefined`, which becomes `false`.
      return (await getRecordingPermissionsAdapter()?.openSettings(kind)) ?? false;
    case 'web':
      return false;
  }
}
