import { EventEmitter, once } from 'node:events';

/** What happens one after the other, for listeners who may come late or come back. */
export class EventLog<Event> {
  readonly events: Event[] = [];
  readonly #bell = new EventEmitter().setMaxListeners(0);
  #ended = false;

  add(event: Event) {
    this.events.push(event);
    this.#bell.emit('news');
  }

  end() {
    this.#ended = true;
    this.#bell.emit('news');
  }

  /** The events after as many as were heard before, and then each as it happens. */
  async *follow(heard = 0) {
    for (let next = heard; ; next += 1) {
      while (next >= this.events.length && !this.#ended) await once(this.#bell, 'news');
      if (next >= this.events.length) return;
      yield this.events[next]!;
    }
  }
}
