/** An audio context that the browser does not let run, or that was closed while somebody waited for it. */
export class AudioContextStartError extends Error {
  override name = 'AudioContextStartError';

  constructor() {
    super('Audio context did not start');
  }
}

/**
 * In seconds, between a sound and its recording. Nobody waits to hear it, and a busy device tears holes into sound that
 * must be ready sooner.
 */
const latencyHint = 0.1;

/** `sinkId` is younger than the list of what browsers know, and those without it play what nobody hears. */
interface ContextOptions extends AudioContextOptions {
  sinkId?: { type: 'none' };
}

/** Nothing where the platform has no audio contexts. The context may run at another rate than asked: read it there. */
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

const patience = 5000;

/** Browsers hold a context back until the user does something on the page, and again after an interruption. */
export function waitForAudioContextRunning(
  context: AudioContext,
  signal?: AbortSignal,
): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(signal.reason);
    const waiting = new AbortController();
    const settle = (end: () => void) => {
      if (waiting.signal.aborted) return;
      waiting.abort();
      clearTimeout(timer);
      end();
    };
    const fail = () => settle(() => reject(new AudioContextStartError()));
    const check = () => {
      if (context.state === 'running') settle(resolve);
      else if (context.state === 'closed') fail();
    };
    const attempt = () => {
      check();
      if (!waiting.signal.aborted) context.resume().then(check, fail);
    };
    const timer = setTimeout(fail, patience);
    const listening = { signal: waiting.signal };
    context.addEventListener('statechange', check, listening);
    document.addEventListener('visibilitychange', attempt, listening);
    document.addEventListener('pointerdown', attempt, listening);
    window.addEventListener('focus', attempt, listening);
    window.addEventListener('pageshow', attempt, listening);
    signal?.addEventListener('abort', () => settle(() => reject(signal.reason)), listening);
    attempt();
  });
}
