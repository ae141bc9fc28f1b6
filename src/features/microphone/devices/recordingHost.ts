/*
 * Determines which kind of host the application runs in and gives access to the mobile plugins for
 * recording. The other permission code branches on `recordingHostKind` and handles a plugin that
 * is `undefined`.
 */
import { buildConfig } from '#base/buildConfig.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { isHarmonyHost } from '#hosts/harmonyHost.ts';
import { getMobilePlugin } from '#hosts/mobile.ts';
import type { RecordingHostKind } from './permissionStates.ts';

export function recordingHostKind(): RecordingHostKind {
  // The detected hosts come first. Only if neither matches does the build target decide between
  // the mobile application and the browser.
  if (isHarmonyHost()) return 'harmony';
  if (isDesktopHost()) return 'desktop';
  return buildConfig.target === 'shell' ? 'android' : 'web';
}

/**
 * Whether the browser can share the sound of a screen. Browsers with this feature also support
 * `suppressLocalAudioPlayback`.
 */
export const canShareSound = (): boolean =>
  typeof globalThis.navigator?.mediaDevices?.getDisplayMedia === 'function' &&
  'suppressLocalAudioPlayback' in navigator.mediaDevices.getSupportedConstraints();

/**
 * Callers have to check any method that isn't named here, such as `requestStorage`, before they
 * use it.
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
