import {
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Store } from '../store.ts';
import { sampleSpeech } from '../sample/speech.ts';
import { saveTranscript } from '../summary/results.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import { changeMoment } from './changeMoment.ts';

/** Makes the transcript of a moment out of its notes and recordings. One that is there already stays. */
export function transcribeMoment({ state, collections }: Store, uid: number, id: bigint) {
  if (collections.transcripts.find(uid, id)) return;
  const { moment, sources } = collections.moments.get(uid, id);
  const notes = sources.flatMap(({ type, text }) =>
    type === SourceType.TEXT ? text.split('\n') : [],
  );
  const isRecorded = recordingsAmong(collections, uid, sources).some(isPlayable);
  const spoken = isRecorded ? sampleSpeech(moment!.durationSec) : [];
  const segments = [...notes.map((line) => ({ text: line.trim() })), ...spoken]
    .filter(({ text }) => text)
    .map((line) =>
      create(TranscriptSegmentSchema, {
        ...line,
        segmentId: `segment-${state.nextId('segment')}`,
        origin: TranscriptSegmentOrigin.GENERATED,
      }),
    );
  if (segments.length === 0) return;
  saveTranscript(collections, uid, id, moment!.summaryRunId, segments);
  changeMoment(collections, uid, id, { transcriptRevision: 1n });
}
