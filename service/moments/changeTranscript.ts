import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { MomentTranscript } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { Collections } from '../collections.ts';
import { changeMoment } from './changeMoment.ts';

/** Stores changes of a transcript as its next revision. */
export function changeTranscript(
  collections: Collections,
  uid: number,
  id: string | bigint,
  changes: Partial<MomentTranscript>,
) {
  const current = collections.transcripts.get(uid, id);
  const revision = current.revision + 1n;
  const updatedAt = timestampNow();
  const transcript = { ...current, ...changes, revision, etag: String(revision), updatedAt };
  collections.transcripts.put(uid, id, transcript);
  changeMoment(collections, uid, id, {
    transcriptRevision: revision,
    transcriptUserEdited: transcript.userEdited,
  });
}
