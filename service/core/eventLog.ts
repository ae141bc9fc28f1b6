import { EventEmitter, once } from 'node:events';

/** What happens one after the other, for listeners who may come late or come back. */
export class EventLog<Event> {
  readonly #events = new Map<string | number, { event: Event; number: number }>();
  readonly #bell = new EventEmitter().setMaxListeners(0);
  isEnded = false;
  /** The number of the last event; the first has 1. */
  last = 0;

  get events(): Event[] {
    return Array.from(this.#events.values(), ({ event }) => event);
  }

  /** One that tells how something stands takes the place of the one that told it before. */
  add(event: Event, number = this.last + 1, subject: string | number = number) {
    this.#events.delete(subject);
    this.#events.set(subject, { event, number });
    this.last = number;
    this.#bell.emit('news');
  }

  /** What was told so far has not happened. */
  clear() {
    this.#events.clear();
    this.isEnded = false;
    this.last = 0;
  }

  end() {
    this.isEnded = true;
    this.#bell.emit('news');
  }

  /** The events after the last one that was heard, and then each as it happens, until the listener leaves. */
  async *follow(heard = 0, signal?: AbortSignal) {
    for (let last = heard; ;) {
      for (const { event, number } of this.#events.values()) {
        if (number <= last) continue;
        last = number;
        yield event;
      }
      if (this.isEnded || signal?.aborted) return;
      await once(this.#bell, 'news', { signal }).catch(() => undefined);
    }
  }
}
