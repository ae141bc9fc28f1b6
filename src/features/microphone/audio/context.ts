/** Thrown if the browser doesn't let an audio context run, or if the context is closed too early. */
export class AudioContextStartError extends Error {
  override name = 'AudioContextStartError';

  constructor() {
    super('Audio context did not start');
  }
}

/** Delay of the recorded sound, in seconds. With a shorter delay, a busy device would lose sound. */
const latencyHint = 0.1;

/**
 * TypeScript's types don't contain `sinkId` yet. The option frees the output device, because the context plays nothing.
 */
interface ContextOptions extends AudioContextOptions {
  sinkId?: { type: 'none' };
}

/**
 * Creates an audio context, or returns undefined if the platform has none. The sample rate may differ from the
 * requested one.
 */
export function createAudioContext(options?: ContextOptions): AudioContext | undefined {
  const { webkitAudioContext } = globalThis as { webkitAudioContext?: typeof AudioContext };
  const Context = globalThis.AudioContext ?? webkitAudioContext;
  if (!Context) return undefined;
  try {
    return new Context({ latencyHint, ...options });
  } catch {
    return new Context();
  }
}

const patienceMs = 5000;

/**
 * Waits until an audio context is running. Browsers suspend a context until the user clicks on the page, and again
 * after an interruption.
 */
export function waitForAudioContextRunning(
  context: AudioContext,
  signal?: AbortSignal,
): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(signal.reason);
    const waiting = new AbortController();
    const finish = (end: () => void) => {
      if (waiting.signal.aborted) return;
      waiting.abort();
      clearTimeout(timer);
      end();
    };
    const fail = () => finish(() => reject(new AudioContextStartError()));
    const check = () => {
      if (context.state === 'running') finish(resolve);
      else if (context.state === 'closed') fail();
    };
    const attempt = () => {
      check();
      if (!waiting.signal.aborted) context.resume().then(check, fail);
    };
    const timer = setTimeout(fail, patienceMs);
    const listening = { signal: waiting.signal };
    context.addEventListener('statechange', check, listening);
    document.addEventListener('visibilitychange', attempt, listening);
    document.addEventListener('pointerdown', attempt, listening);
    window.addEventListener('focus', attempt, listening);
    window.addEventListener('pageshow', attempt, listening);
    signal?.addEventListener('abort', () => finish(() => reject(signal.reason)), listening);
    attempt();
  });
}
