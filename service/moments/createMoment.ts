import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  MomentDetailMessageSchema,
  MomentMessageSchema,
  MomentSourceMessageSchema,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { Store } from '../store.ts';
import type { State } from '../core/state.ts';

type About = MessageInitShape<typeof MomentMessageSchema>;
type Source = MessageInitShape<typeof MomentSourceMessageSchema>;

const momentKeys = (state: State) => state.table<{ uid: number; moment: string }>('moment_key');

/** The id of the moment that was made with the key, whether or not it is still there. */
export const madeWith = ({ state }: Store, uid: number, key = '') =>
  momentKeys(state).get(`${uid} ${key}`)?.moment ?? '';

/**
 * Files a new moment. Without a time of its own it takes place now. A key makes one moment only, whoever brings it: a
 * recorder that lost the answer asks again with its upload.
 */
export function createMoment(
  store: Store,
  uid: number,
  about: About,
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
    ...about,
    id: BigInt(state.nextId('moment')),
  });
  moment.occurredAt ??= now;
  const detail = { moment, sources: sources.map((source) => newSource(state, source)) };
  // The moment comes last: one that is refused for want of space is not there.
  if (key) momentKeys(state).put(`${uid} ${key}`, { uid, moment: String(moment.id) });
  collections.moments.put(uid, moment.id, create(MomentDetailMessageSchema, detail));
  return moment;
}

/** A source as it is filed with a moment. */
export const newSource = (state: State, source: Source) =>
  create(MomentSourceMessageSchema, {
    createdAt: timestampNow(),
    ...source,
    sourceId: BigInt(state.nextId('moment_source')),
  });
