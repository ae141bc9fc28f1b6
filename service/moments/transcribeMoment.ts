/*
 * Turns notes and sample speech into transcript segments with new ids. One path builds the first
 * transcript of a moment, with notes before speech. The other compares the speech with the times
 * that are already covered and merges only the missing lines into the stored transcript, ordered
 * by start time.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentSourceMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { runIdOf } from '../collections.ts';
import type { State } from '../core/state.ts';
import { sampleSpeech } from '../sample/speech.ts';
import type { Store } from '../store.ts';
import { nameSpeakers } from '../summary/nameSpeakers.ts';
import { saveTranscript } from '../summary/saveTranscript.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import { changeMoment } from './changeMoment.ts';
import { changeTranscript } from './changeTranscript.ts';
import type { SoundTime } from './liveSound.ts';

const generated = (state: State, line: MessageInitShape<typeof TranscriptSegmentSchema>) =>
  create(TranscriptSegmentSchema, {
    ...line,
    segmentId: `segment-${state.nextId('segment')}`,
    origin: TranscriptSegmentOrigin.GENERATED,
  });

/** Returns the lines of a moment's written notes. */
export const writtenLines = (sources: MomentSourceMessage[]) =>
  sources
    .flatMap(({ type, text }) => (type === SourceType.TEXT ? text.split('\n') : []))
    .map((line) => line.trim())
    .filter(Boolean);

/** Creates the transcript of a moment from its notes and recordings. */
export function transcribeMoment({ state, collections }: Store, uid: number, id: bigint) {
  const { moment, sources } = collections.moments.get(uid, id);
  // One playable recording is enough to add speech. A moment with notes alone gets only its
  // written lines.
  const isRecorded = recordingsAmong(collections, uid, sources).some(isPlayable);
  const spoken = isRecorded ? sampleSpeech(moment!.durationSec) : [];
  // Written lines carry only text and no start time, so they stand before the spoken ones.
  const lines = [...writtenLines(sources).map((text) => ({ text })), ...spoken];
  const segments = lines.map((line) => generated(state, line));
  // Without lines nothing is saved and the moment's revision stays as it is. `writeSummary` then
  // finds no segments and decides from the remaining files whether the moment has failed.
  if (segments.length === 0) return;
  saveTranscript(collections, uid, id, segments);
  changeMoment(collections, uid, id, { transcriptRevision: 1n });
}

/**
 * Adds the lines of sound that did not reach the service during the recording. Existing lines stay as they are, because
 * users may have edited them.
 */
export function transcribeRest(
  { state, collections }: Store,
  uid: number,
  id: bigint,
  soundTimes: SoundTime[],
) {
  const { durationSec } = collections.moments.get(uid, id).moment!;
  const { segments } = collections.transcripts.get(uid, id);
  // Converts the bigint times to numbers, so that they can be compared together with `soundTimes`.
  // A missing start or duration counts as 0, and a segment without a duration covers no time at
  // all.
  const written = segments.map(({ startMs = 0n, durationMs = 0n }) => ({
    startMs: Number(startMs),
    endMs: Number(startMs + durationMs),
  }));
  const knownTimes = [...soundTimes, ...written];
  const missed = sampleSpeech(durationSec)
    .filter((line) => {
      const startMs = Number(line.startMs);
      // Only the start of a line decides, and the end of a known time is exclusive. If 1000 to
      // 3000 ms is known, a line starting at 2999 is dropped, while one starting at 3000 is added.
      return !knownTimes.some((time) => time.startMs <= startMs && startMs < time.endMs);
    })
    .map((line) => generated(state, line));
  const whole = nameSpeakers(missed, collections.speakerMaps.get(uid, runIdOf(id))).reduce(
    (lines, line) => {
      // Inserts before the first segment that starts later, so a line with an equal start goes
      // after the existing one. With starts 0, 5000 and 9000, a line at 5000 gets index 2. If no
      // segment starts later, `findIndex` returns -1 and the line is appended.
      const next = lines.findIndex(({ startMs = 0n }) => startMs > line.startMs!);
      return lines.toSpliced(next < 0 ? lines.length : next, 0, line);
    },
    segments,
  );
  changeTranscript(collections, uid, id, { segments: whole });
}
