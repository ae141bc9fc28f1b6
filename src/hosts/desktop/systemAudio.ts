import { t } from '#i18n/texts.ts';
import { fromBase64 } from '../base64.ts';
import { createSystemAudioSession } from '../systemAudioSession.ts';
import type { NativeSystemAudioSession } from './adapters.ts';
import { tellDesktop } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost, getDesktopPlugin } from './host.ts';

type SystemAudio = DesktopPlugins['SystemAudio'];

export const getSystemAudioPlugin = (): SystemAudio | undefined =>
  getDesktopPlugin('SystemAudio', ['capabilities', 'start', 'stop', 'acknowledge', 'addListener']);

function createDesktopSession(plugin: SystemAudio): NativeSystemAudioSession {
  const session = createSystemAudioSession(plugin);
  function stop(): Promise<void> {
    window.removeEventListener('pagehide', stop);
    return tellDesktop('system audio stop', session.stop);
  }
  return {
    start() {
      // The shell captures until it is stopped, and no later page knows the id of this capture.
      window.addEventListener('pagehide', stop);
      return session.start();
    },
    stop,
    onData: (callback) =>
      session.listen('data', ({ pcm }) => {
        if (typeof pcm === 'string') callback(fromBase64(pcm));
      }),
    onError: (callback) =>
      session.listen('error', ({ reason }) =>
        callback(t(reason === 'silent' ? 'errors.systemAudioSilent' : 'errors.systemAudioFailed')),
      ),
  };
}

/** Returns a capture of the sound that the device plays, or undefined if the shell can't capture that sound. */
export function getSystemAudioAdapter(): NativeSystemAudioSession | undefined {
  const plugin = getSystemAudioPlugin();
  if (plugin) return createDesktopSession(plugin);
  const older = getOlderDesktopHost();
  return older?.platform === 'darwin' ? older.systemAudio : undefined;
}
