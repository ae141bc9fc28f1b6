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

/** Creates a capture of the sound that the device plays, for phones and desktops. */
export function createSystemAudioSession<Answer>(plugin: SystemAudioPlugin<Answer>) {
  const sessionId = randomUuid();
  const listeners: Promise<ListenerHandle>[] = [];
  let started = false;
  let stopped = false;
  return {
    sessionId,
    /** Listens to an event of this capture until the capture is stopped. */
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
    /** Starts the capture after all listeners have been added, so that no sound is lost. */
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
