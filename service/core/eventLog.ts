import { EventEmitter, once } from 'node:events';

/** A list of events. Listeners can join late, and continue after an interruption. */
export class EventLog<Event> {
  readonly #events = new Map<string | number, { event: Event; number: number }>();
  readonly #bell = new EventEmitter().setMaxListeners(0);
  isEnded = false;
  /** The number of the last event. The first event has the number 1. */
  last = 0;

  get events(): Event[] {
    return Array.from(this.#events.values(), ({ event }) => event);
  }

  /** Adds an event. It replaces the previous event about the same subject. */
  add(event: Event, number = this.last + 1, subject: string | number = number) {
    this.#events.delete(subject);
    this.#events.set(subject, { event, number });
    this.last = number;
    this.#bell.emit('news');
  }

  /** Removes all events. Used after a rollback, before the stored events are read again. */
  clear() {
    this.#events.clear();
    this.isEnded = false;
    this.last = 0;
  }

  end() {
    this.isEnded = true;
    this.#bell.emit('news');
  }

  /**
   * Yields the events after the number `lastReceived`, and then each new event, until the log ends or the signal is aborted.
   */
  async *follow(lastReceived = 0, signal?: AbortSignal) {
    for (let last = lastReceived; ;) {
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
