import { isRecord } from '#base/isRecord.ts';
import { isSecureAddress } from '#base/secureAddress.ts';
import {
  answerLimits,
  type HarmonyBridge,
  type HarmonyMethod,
  postHarmonyRequest,
} from './harmonyMessages.ts';
import type { ListenerHandle } from './listeners.ts';
import { withTimeout } from './withTimeout.ts';

export interface HarmonyHostInfo {
  protocolVersion: 1;
  platform: 'harmony';
  appVersion: string;
  siteOrigin: string;
}

type HarmonyPlugins = Record<string, unknown>;

/** The host comes in two generations: one with plugins, and an older one that talks by messages. */
type HarmonyHost =
  | { kind: 'appshell'; info: HarmonyHostInfo; plugins: HarmonyPlugins }
  | { kind: 'legacy'; info: HarmonyHostInfo; bridge: HarmonyBridge };

/** What the host tells about itself. Nothing when a field is not as it must be; fails on text that is not JSON. */
export function readHarmonyHostInfo(
  host: unknown,
  pageOrigin: string,
): HarmonyHostInfo | undefined {
  if (!isRecord(host) || typeof host.getInfo !== 'function') return undefined;
  const text: unknown = host.getInfo();
  const told: unknown = typeof text === 'string' ? JSON.parse(text) : undefined;
  if (!isRecord(told) || told.protocolVersion !== 1 || told.platform !== 'harmony')
    return undefined;
  const { appVersion, siteOrigin } = told;
  if (typeof appVersion !== 'string' || appVersion.trim() === '') return undefined;
  if (siteOrigin !== pageOrigin || !isSecureAddress(siteOrigin)) return undefined;
  return { protocolVersion: 1, platform: 'harmony', appVersion, siteOrigin };
}

/** Looked up on every use: a host may come or go while the page stays. */
function getHarmonyHost(): HarmonyHost | undefined {
  try {
    const page = window as unknown as Record<string, unknown>;
    if ('appshellNative' in page || 'appshell' in page) {
      const info = readHarmonyHostInfo(page.appshellNative, location.origin);
      const shell = page.appshell;
      if (!info || !isRecord(shell) || shell.platform !== 'harmony' || !isRecord(shell.plugins))
        return undefined;
      return { kind: 'appshell', info, plugins: shell.plugins };
    }
    const bridge = page.vorlaneHarmony;
    const info = readHarmonyHostInfo(bridge, location.origin);
    if (!info || !isRecord(bridge) || typeof bridge.postMessage !== 'function') return undefined;
    return { kind: 'legacy', info, bridge: bridge as unknown as HarmonyBridge };
  } catch {
    return undefined;
  }
}

export const getHarmonyHostInfo = (): HarmonyHostInfo | undefined => getHarmonyHost()?.info;

export const isHarmonyHost = (): boolean => getHarmonyHostInfo() !== undefined;

export function callHarmonyPlugin(
  plugins: HarmonyPlugins,
  plugin: string,
  method: string,
  ...inputs: unknown[]
): unknown {
  const receiver = plugins[plugin];
  const call = isRecord(receiver) ? receiver[method] : undefined;
  if (typeof call !== 'function')
    throw new Error(`Harmony method unsupported: ${plugin}.${method}`);
  return call.apply(receiver, inputs);
}

function callPluginHost(
  plugins: HarmonyPlugins,
  method: HarmonyMethod,
  { active, finishing }: Record<string, unknown>,
): unknown {
  switch (method) {
    case 'getPermissions':
      return callHarmonyPlugin(plugins, 'Permissions', 'check', { names: ['microphone'] });
    case 'requestMicrophone':
      return callHarmonyPlugin(plugins, 'Permissions', 'request', { names: ['microphone'] });
    case 'openSettings':
      return callHarmonyPlugin(plugins, 'Permissions', 'openSettings');
    case 'setRecordingState':
      if (typeof active !== 'boolean' || typeof finishing !== 'boolean')
        throw new Error('Invalid Harmony recording state');
      return callHarmonyPlugin(plugins, 'WebRecording', 'setState', { active, finishing });
  }
}

/** Asks the host for one of the four things that it does for the client. */
export async function callHarmonyHost(
  method: HarmonyMethod,
  inputs: Record<string, unknown> = {},
): Promise<unknown> {
  if (!Object.hasOwn(answerLimits, method))
    throw new Error(`Harmony method unsupported: ${method}`);
  const host = getHarmonyHost();
  if (!host) throw new Error('Harmony host unavailable');
  if (host.kind === 'legacy') return postHarmonyRequest(host.bridge, method, inputs);
  const answer = Promise.resolve(callPluginHost(host.plugins, method, inputs));
  return withTimeout(answer, answerLimits[method], 'Harmony host timed out');
}

export async function readHarmonyMicrophonePermission(
  request = false,
): Promise<{ microphone: 'granted' | 'prompt' | 'denied' }> {
  const answer = await callHarmonyHost(request ? 'requestMicrophone' : 'getPermissions');
  const microphone = isRecord(answer) ? answer.microphone : undefined;
  if (microphone !== 'granted' && microphone !== 'prompt' && microphone !== 'denied')
    throw new Error('Invalid Harmony permission status');
  return { microphone };
}

/** Tells when the system interrupts a recording, until the page is hidden or the subscription removed. */
export async function onHarmonyInterruption(
  callback: () => void,
): Promise<{ remove(): Promise<void> }> {
  const host = getHarmonyHost();
  if (!host) throw new Error('Harmony host unavailable');

  let removed = false;
  let removeFromPlugin: (() => unknown) | undefined;
  const onInterruption = () => {
    if (!removed && getHarmonyHost()) callback();
  };
  const remove = async () => {
    if (removed) return;
    removed = true;
    window.removeEventListener('pagehide', removeQuietly);
    window.removeEventListener('vorlane:harmony-interruption', onInterruption);
    await removeFromPlugin?.();
  };
  const removeQuietly = () => void remove().catch(() => undefined);

  window.addEventListener('pagehide', removeQuietly);
  try {
    if (host.kind === 'legacy') {
      window.addEventListener('vorlane:harmony-interruption', onInterruption);
      return { remove };
    }
    const { plugins } = host;
    const added = await callHarmonyPlugin(
      plugins,
      'WebRecording',
      'addListener',
      'interruption',
      onInterruption,
    );
    if (!isRecord(added) || typeof added.remove !== 'function')
      throw new Error('Invalid Harmony interruption listener');
    removeFromPlugin = () => (added as unknown as ListenerHandle).remove();
    if (removed) await removeFromPlugin();
    return { remove };
  } catch (failure) {
    removeQuietly();
    throw failure;
  }
}
