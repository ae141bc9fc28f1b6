import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { Collections } from '../collections.ts';

/** Changes fields of a moment, and stores the time of the change. */
export function changeMoment(
  { moments }: Collections,
  uid: number,
  id: string | bigint,
  changes: Partial<MomentMessage>,
) {
  const detail = moments.get(uid, id);
  const moment = { ...detail.moment!, ...changes, updatedAt: timestampNow() };
  moments.put(uid, id, { ...detail, moment });
  return moment;
}
