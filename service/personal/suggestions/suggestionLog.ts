import { timestampNow } from '@bufbuild/protobuf/wkt';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  type SuggestionEvent,
  SuggestionEventSchema,
} from '#schema/vorlane/profile/v1/suggestion_event_pb.ts';
import { EventLog } from '../../ground/eventLog.ts';
import { Shelf } from '../../ground/shelf.ts';
import type { State } from '../../ground/state.ts';

/** What changes among the suggestions of each user. The events of a user count from 1. */
export class SuggestionLog {
  readonly #shelf;
  readonly #logs = new Map<number, EventLog<SuggestionEvent>>();

  constructor(state: State) {
    this.#shelf = new Shelf(state, 'suggestion_event', SuggestionEventSchema);
  }

  of(uid: number) {
    const known = this.#logs.get(uid);
    if (known) return known;
    const log = new EventLog<SuggestionEvent>();
    this.#logs.set(uid, log);
    for (const event of this.#shelf.of(uid)) log.add(event);
    return log;
  }

  tell(uid: number, suggestionIds: string[], removedSuggestionIds: string[] = [], momentId = 0n) {
    const log = this.of(uid);
    const sequence = BigInt(log.events.length + 1);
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
    log.add(this.#shelf.put(uid, `${uid} ${sequence}`, event));
  }
}
