/*
 * Gives the page one way to talk to a HarmonyOS host, whichever of the two kinds is present. Each
 * call looks up the host again and then either posts a message over its bridge or calls a plugin
 * method, with a time limit. Answers about the microphone are checked before they are returned.
 * Interruptions arrive as a window event or through a plugin listener, and one `remove` function
 * ends either kind.
 */
import { isRecord } from '#base/isRecord.ts';
import { getHarmonyHost, type HarmonyPlugins } from './harmonyHost.ts';
import { answerLimitsMs, type HarmonyMethod, postHarmonyRequest } from './harmonyMessages.ts';
import type { ListenerHandle } from './listeners.ts';
import { withTimeout } from './withTimeout.ts';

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
  // The plugin has to remain the receiver, because its method may rely on `this`.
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

/** Calls one of the four methods that each HarmonyOS host provides. */
export async function callHarmonyHost(
  method: HarmonyMethod,
  inputs: Record<string, unknown> = {},
): Promise<unknown> {
  // Only own keys count, so an inherited name such as "toString" is refused, too.
  if (!Object.hasOwn(answerLimitsMs, method))
    throw new Error(`Harmony method unsupported: ${method}`);
  const host = getHarmonyHost();
  if (!host) throw new Error('Harmony host unavailable');
  if (host.kind === 'legacy') return postHarmonyRequest(host.bridge, method, inputs);
  // The plugin may answer with a plain value or a promise. If it throws at once, the async
  // function turns that into a rejection.
  const answer = Promise.resolve(callPluginHost(host.plugins, method, inputs));
  return withTimeout(answer, answerLimitsMs[method], 'Harmony host timed out');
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

/**
 * Calls back when the system interrupts a recording. The subscription ends when it is removed or the page is hidden.
 */
export async function onHarmonyInterruption(
  callback: () => void,
): Promise<{ remove(): Promise<void> }> {
  const host = getHarmonyHost();
  if (!host) throw new Error('Harmony host unavailable');

  let removed = false;
  let removeFromPlugin: (() => unknown) | undefined;
  const onInterruption = () => {
    // The host is looked up again, because it may have disappeared since the subscription began.
    if (!removed && getHarmonyHost()) callback();
  };
  const remove = async () => {
    if (removed) return;
    // Set before anything is awaited, so a second call returns at once and the plugin's listener
    // is removed only once.
    removed = true;
    window.removeEventListener('pagehide', removeQuietly);
    window.removeEventListener('vorlane:harmony-interruption', onInterruption);
    await removeFromPlugin?.();
  };
  const removeQuietly = () => void remove().catch(() => undefined);

  // Registered before the plugin is asked, since the page may be hidden while the answer is
  // pending.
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
    // If `remove` ran during the wait, it had no plugin listener to remove yet, so that is made up
    // for here.
    if (removed) await removeFromPlugin();
    return { remove };
  } catch (failure) {
    // Also sets `removed`, so a listener that the plugin may have kept no longer calls back.
    removeQuietly();
    throw failure;
  }
}
