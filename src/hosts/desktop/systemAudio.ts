import { t } from '#texts/texts.ts';
import { randomUuid } from '#base/random.ts';
import { fromBase64 } from '../base64.ts';
import { addHostListener, type ListenerHandle } from '../listeners.ts';
import type { NativeSystemAudioSession } from './adapters.ts';
import { tellDesktop } from './calls.ts';
import { getOlderDesktopHost, getDesktopPlugin } from './host.ts';
import type { DesktopPlugins } from './contract.ts';

type SystemAudio = DesktopPlugins['SystemAudio'];

export const getSystemAudioPlugin = (): SystemAudio | undefined =>
  getDesktopPlugin('SystemAudio', ['capabilities', 'start', 'stop', 'acknowledge', 'addListener']);

function createSystemAudioSession(plugin: SystemAudio): NativeSystemAudioSession {
  const sessionId = randomUuid();
  const listeners: Promise<ListenerHandle>[] = [];
  let started = false;
  let stopped = false;

  const listen = <Event extends 'data' | 'error'>(
    event: Event,
    callback: (detail: NonNullable<SystemAudio['events']>[Event]) => void,
  ) => {
    const { added, remove } = addHostListener(plugin, event, (detail) => {
      if (!stopped && detail.sessionId === sessionId) callback(detail);
    });
    added.catch(() => undefined);
    listeners.push(added);
    return remove;
  };

  return {
    async start() {
      await Promise.all(listeners);
      if (stopped) return { started: false, reason: 'cancelled' };
      started = true;
      return plugin.start({ sessionId });
    },
    async stop() {
      if (stopped) return;
      stopped = true;
      if (started) await tellDesktop('system audio stop', () => plugin.stop({ sessionId }));
    },
    onData: (callback) =>
      listen('data', ({ pcm }) => {
        if (typeof pcm === 'string') callback(fromBase64(pcm));
      }),
    onError: (callback) =>
      listen('error', ({ reason }) =>
        callback(t(reason === 'silent' ? 'errors.systemAudioSilent' : 'errors.systemAudioFailed')),
      ),
  };
}

/** A new capture at each call. */
export function getSystemAudioAdapter(): NativeSystemAudioSession | undefined {
  const plugin = getSystemAudioPlugin();
  if (plugin) return createSystemAudioSession(plugin);
  const older = getOlderDesktopHost();
  return older?.platform === 'darwin' ? older.systemAudio : undefined;
}
