import { t, type TextValues } from '#i18n/texts.ts';
import { getRecordingPermissionsAdapter } from '#hosts/desktop/permissions.ts';
import { callHarmonyHost } from '#hosts/harmony.ts';
import type { PermissionAnswer, PermissionConfirmTexts } from '#hosts/mobile.ts';
import { readRecordingPermissionSnapshot } from './permissionSnapshot.ts';
import { isUsable, type PermissionKind, type PermissionRequestResult } from './permissionStates.ts';
import { getRecordingKeepAlivePlugin, recordingHostKind } from './recordingHost.ts';

/** What the mobile shell says before the system asks. */
export function permissionConfirmTexts(
  kind: PermissionKind,
  location?: string,
): PermissionConfirmTexts {
  const text = (name: 'title' | 'confirm' | 'cancel' | PermissionKind, values?: TextValues) =>
    t(`record.permission.confirm.${name}`, values);
  return {
    title: text('title'),
    body: text(kind, { location: location ?? '' }),
    confirmText: text('confirm'),
    cancelText: text('cancel'),
  };
}

/** Takes the shell's answer where it is one; else the permission itself tells how the request ended. */
export async function settlePermissionOutcome(
  answer: PermissionAnswer,
  kind: PermissionKind,
): Promise<PermissionRequestResult> {
  const snapshot = await readRecordingPermissionSnapshot();
  const outcome = answer?.outcome;
  if (outcome === 'granted' || outcome === 'blocked' || outcome === 'dismissed')
    return { snapshot, outcome };
  return { snapshot, outcome: isUsable(snapshot[kind]) ? 'granted' : 'blocked' };
}

export async function requestNotificationPermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  if (recordingHostKind() !== 'android')
    return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'granted' };
  const plugin = getRecordingKeepAlivePlugin();
  if (!plugin) return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'blocked' };
  return settlePermissionOutcome(await plugin.requestNotifications(texts), 'notifications');
}

export async function requestStoragePermission(
  texts: PermissionConfirmTexts,
): Promise<PermissionRequestResult> {
  const plugin = recordingHostKind() === 'android' ? getRecordingKeepAlivePlugin() : undefined;
  if (!plugin?.requestStorage)
    return { snapshot: await readRecordingPermissionSnapshot(), outcome: 'granted' };
  return settlePermissionOutcome(await plugin.requestStorage(texts), 'storage');
}

/** Leads to the place in the system's settings; false where the host knows no such way. */
export async function openPermissionSettings(
  kind: 'microphone' | 'system-audio' = 'microphone',
): Promise<boolean> {
  switch (recordingHostKind()) {
    case 'harmony':
      await callHarmonyHost('openSettings');
      return true;
    case 'android': {
      const plugin = getRecordingKeepAlivePlugin();
      await plugin?.openSettings();
      return plugin !== undefined;
    }
    case 'desktop':
      return (await getRecordingPermissionsAdapter()?.openSettings(kind)) ?? false;
    case 'web':
      return false;
  }
}
