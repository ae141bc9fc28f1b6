import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  MomentDetailMessageSchema,
  MomentMessageSchema,
  MomentSourceMessageSchema,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { State } from '../core/state.ts';
import type { Store } from '../store.ts';

type About = MessageInitShape<typeof MomentMessageSchema>;
type Source = MessageInitShape<typeof MomentSourceMessageSchema>;

const momentKeys = (state: State) => state.table<{ uid: number; moment: string }>('moment_key');

/**
 * Returns the id of the moment that was created with an idempotency key, even if the moment was deleted. Returns an
 * empty text for an unknown key.
 */
export const madeWith = ({ state }: Store, uid: number, key = '') =>
  momentKeys(state).get(`${uid} ${key}`)?.moment ?? '';

/** Creates a moment. If a request is repeated with the same key, returns the existing moment. */
export function createMoment(
  store: Store,
  uid: number,
  fields: About,
  sources: Source[] = [],
  key = '',
) {
  const { state, collections } = store;
  const earlier = collections.moments.find(uid, madeWith(store, uid, key));
  if (earlier) return earlier.moment!;
  const now = timestampNow();
  const moment = create(MomentMessageSchema, {
    createdAt: now,
    updatedAt: now,
    ...fields,
    id: BigInt(state.nextId('moment')),
  });
  moment.occurredAt ??= now;
  const detail = { moment, sources: sources.map((source) => newSource(state, source)) };
  // Store the moment last. If the disk is full, there is then no incomplete moment.
  if (key) momentKeys(state).put(`${uid} ${key}`, { uid, moment: String(moment.id) });
  collections.moments.put(uid, moment.id, create(MomentDetailMessageSchema, detail));
  return moment;
}

/** Returns a new source for a moment, with an id. */
export const newSource = (state: State, source: Source) =>
  create(MomentSourceMessageSchema, {
    createdAt: timestampNow(),
    ...source,
    sourceId: BigInt(state.nextId('moment_source')),
  });
