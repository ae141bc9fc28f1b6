/*
 * Keeps a numbered list of suggestion changes for each user and lets readers follow it live.
 * Adding stores an event under the user's id and the next number, then wakes that user's waiting
 * followers. A follower reads stored events by number, so one that starts late catches up before
 * it waits.
 */
import { EventEmitter, once } from 'node:events';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import { SuggestionEventSchema } from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import { Collection } from '../../core/collection.ts';
import type { State } from '../../core/state.ts';

/** Stores events about changes of the suggestions. The events of each user are numbered from 1. */
export class SuggestionLog {
  readonly #collection;
  readonly #bell = new EventEmitter().setMaxListeners(0);

  constructor(state: State) {
    this.#collection = new Collection(state, 'suggestion_event', SuggestionEventSchema);
  }

  latest(uid: number) {
    const id = this.#collection.ids(uid).at(-1);
    // The number is the second part of the key: '7 12' gives 12. A user without events gets 0.
    return Number(id?.split(' ')[1] ?? 0);
  }

  /** Yields the events after the given number, and then each new event until the signal is aborted. */
  async *follow(uid: number, after: number, signal: AbortSignal) {
    for (let next = after + 1; ; next += 1) {
      // No await lies between checking the number and registering the listener, so no event slips
      // through. An abort rejects the wait, and the check after the loop ends the generator.
      while (next > this.latest(uid) && !signal.aborted)
        await once(this.#bell, String(uid), { signal }).catch(() => undefined);
      if (signal.aborted) return;
      const event = this.#collection.find(uid, `${uid} ${next}`);
      if (event) yield event;
    }
  }

  add(uid: number, suggestionIds: string[], removedSuggestionIds: string[] = [], momentId = 0n) {
    const sequence = BigInt(this.latest(uid) + 1);
    const event = create(SuggestionEventSchema, {
      sequence,
      occurredAt: timestampNow(),
      changed: {
        suggestionIds,
        removedSuggestionIds,
        triggerSource: EvidenceRefSource.VORLANE_MOMENT,
        triggerExternalId: momentId ? String(momentId) : '',
      },
    });
    this.#collection.put(uid, `${uid} ${sequence}`, event);
    this.#bell.emit(String(uid));
  }
}
