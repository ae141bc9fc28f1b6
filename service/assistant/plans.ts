import type { JsonValue } from '@bufbuild/protobuf';
import { fromJson } from '#schema/runtime.ts';
import { ProfileChatEventSchema } from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import type { State } from '../core/state.ts';

/** All that happens in a turn. It is written down before it is told, so that it goes on after a restart. */
export interface Plan {
  uid: number;
  sessionId: string;
  /** The last one holds the whole answer. */
  events: JsonValue[];
  ended?: boolean;
  /** What was left when the user stopped it. */
  untold?: JsonValue[];
}

export const toEvent = (json: JsonValue) => fromJson(ProfileChatEventSchema, json).event;

/** By user and idempotency key. */
export const plansOf = (state: State) => state.table<Plan>('chat_turn');

/** Forgets what was said in a turn. Its key stays: whoever repeats the question does not begin its thread anew. */
export const silence = (state: State, id: string, { uid, sessionId }: Plan) =>
  plansOf(state).put(id, { uid, sessionId, events: [], ended: true });

/** The documents that were written in a turn. */
export const writtenIn = ({ events, untold = [] }: Plan) =>
  [...events, ...untold]
    .map(toEvent)
    .flatMap((event) => (event.case === 'artifact' ? event.value : []));
