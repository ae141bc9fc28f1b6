import { randomUuid } from '#base/random.ts';
import { addHostListener, type Emitter, type ListenerHandle } from './listeners.ts';

interface SystemAudioEvents {
  data: { sessionId: string; pcm: unknown; sequence?: unknown };
  error: { sessionId: string; reason?: string };
}

interface SystemAudioPlugin<Answer> extends Emitter<SystemAudioEvents> {
  start(capture: { sessionId: string }): Promise<Answer>;
  stop(capture: { sessionId: string }): Promise<unknown>;
}

/** One capture of the sound that a device plays, as the shells of phones and desktops offer it. */
export function createSystemAudioSession<Answer>(plugin: SystemAudioPlugin<Answer>) {
  const sessionId = randomUuid();
  const listeners: Promise<ListenerHandle>[] = [];
  let started = false;
  let stopped = false;
  return {
    sessionId,
    /** Tells of this capture only, and of nothing after its stop. */
    listen<Event extends keyof SystemAudioEvents>(
      event: Event,
      callback: (detail: SystemAudioEvents[Event]) => void,
    ): () => void {
      const { added, remove } = addHostListener(plugin, event, (detail) => {
        if (!stopped && detail.sessionId === sessionId) callback(detail);
      });
      added.catch(() => undefined);
      listeners.push(added);
      return remove;
    },
    /** Waits for the listeners, so that no sound is missed. */
    async start(): Promise<Answer | { started: false; reason: 'cancelled' }> {
      await Promise.all(listeners);
      if (stopped) return { started: false, reason: 'cancelled' };
      started = true;
      return plugin.start({ sessionId });
    },
    async stop(): Promise<void> {
      if (stopped) return;
      stopped = true;
      if (started) await plugin.stop({ sessionId });
    },
  };
}
