/*
 * Saves an edited transcript and then brings its moment in line with it, comparing the moment's
 * texts with the old segments to see which were derived from them.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { MomentTranscript } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { Collections } from '../collections.ts';
import { firstWords } from '../summary/summarize.ts';
import { withBeginning } from './beginning.ts';
import { changeMoment } from './changeMoment.ts';
import { titleOfNote } from './madeTitles.ts';

/**
 * Stores changes of a transcript as its next revision. If the moment's summary or title consists of the first words of
 * the transcript, changes them, too.
 */
export function changeTranscript(
  collections: Collections,
  uid: number,
  id: string | bigint,
  changes: Partial<MomentTranscript>,
) {
  const current = collections.transcripts.get(uid, id);
  const revision = current.revision + 1n;
  const updatedAt = timestampNow();
  // The revision and etag come after `changes`, so a caller can't set them: revision 4 becomes 5
  // with the etag “5”.
  const transcript = { ...current, ...changes, revision, etag: String(revision), updatedAt };
  collections.transcripts.put(uid, id, transcript);
  const moment = collections.moments.get(uid, id).moment!;
  const { title, summary } = moment;
  const isQuoted = summary !== '' && summary === firstWords(current.segments);
  changeMoment(collections, uid, id, {
    ...(isQuoted && withBeginning(moment, firstWords(transcript.segments) || title)),
    ...(title === titleOfNote(current.segments) && {
      title: titleOfNote(transcript.segments) || title,
    }),
    transcriptRevision: revision,
    transcriptUserEdited: transcript.userEdited,
  });
}
