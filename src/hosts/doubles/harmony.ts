import { createHostDouble, type HostDouble } from './plugins.ts';

interface HarmonySettings {
  /** The `legacy` host exchanges messages with the page, and has no plugins. */
  generation?: 'appshell' | 'legacy';
  microphone?: 'granted' | 'prompt' | 'denied';
  /** The user's answer when the host asks for the microphone. */
  decision?: 'granted' | 'denied';
  appVersion?: string;
}

/** Installs a simulated HarmonyOS host in this page. */
export function installHarmonyHost({
  generation = 'appshell',
  microphone = 'prompt',
  decision = 'granted',
  appVersion = '3.2.1',
}: HarmonySettings = {}): HostDouble {
  let state = microphone;
  const host = createHostDouble({
    Permissions: {
      check: () => ({ microphone: state }),
      request: () => ({ microphone: (state = state === 'prompt' ? decision : state) }),
      openSettings: () => undefined,
    },
    WebRecording: { setState: () => undefined },
  });
  const getInfo = () =>
    JSON.stringify({
      protocolVersion: 1,
      platform: 'harmony',
      appVersion,
      siteOrigin: location.origin,
    });

  if (generation === 'appshell') {
    const appshell = { platform: 'harmony', plugins: host.plugins };
    Object.assign(window, { appshellNative: { getInfo }, appshell });
    return host;
  }
  const methods: Record<string, string> = {
    getPermissions: 'Permissions.check',
    requestMicrophone: 'Permissions.request',
    openSettings: 'Permissions.openSettings',
    setRecordingState: 'WebRecording.setState',
  };
  const postMessage = async (message: string) => {
    const { id, method, ...input } = JSON.parse(message);
    const [plugin = '', call = ''] = (methods[method] ?? '').split('.');
    const respond = (answer: object) =>
      window.dispatchEvent(
        new CustomEvent('vorlane:harmony-response', { detail: { id, ...answer } }),
      );
    try {
      const run = host.plugins[plugin]?.[call] as (input: unknown) => Promise<unknown>;
      respond({ ok: true, data: await run(input) });
    } catch {
      respond({ ok: false });
    }
  };
  Object.assign(window, { vorlaneHarmony: { getInfo, postMessage } });
  return {
    ...host,
    emit: (_plugin, event) => window.dispatchEvent(new Event(`vorlane:harmony-${event}`)),
  };
}
