/*
 * Turns scripted conversations into finished moments, and adds a note and a failed recording next
 * to them. For a conversation, one timeline is worked out from the length of its lines, and both
 * the sound and the transcript are made from it, so they agree to the millisecond. The transcript
 * segments then serve as the targets that the summary cites. Files, run, transcript and summary
 * are stored before the moment that refers to them, all tied together by the moment's id.
 */
import { type Timestamp, timestampFromDate } from '@bufbuild/protobuf/wkt';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import {
  MomentTranscriptSchema,
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import {
  MomentDetailMessageSchema,
  MomentStatus,
  MomentType,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import { clockIn } from '../core/days.ts';
import { createMoment } from '../moments/createMoment.ts';
import type { Store } from '../store.ts';
import { saveSummary } from '../summary/results.ts';
import { saveTranscript } from '../summary/saveTranscript.ts';
import { sourceOf } from '../summary/section.ts';
import { createAsset } from '../upload/storedFile.ts';
import type { Cite, Conversation } from './conversation.ts';
import { birds } from './conversations/birds.ts';
import { interview } from './conversations/interview.ts';
import { reservations } from './conversations/reservations.ts';
import { tides } from './conversations/tides.ts';
import { workshop } from './conversations/workshop.ts';
import { speechLikeSound } from './speechLikeSound.ts';

/**
 * Silence before the first line and after each line, in milliseconds.
 */
const pauseMs = 400;

/** Returns how long it takes to say a text. People speak about 14 letters or 4.5 Chinese characters a second. */
const spokenMs = (text: string) =>
  Math.round(text.length * (/[\u4e00-\u9fff]/.test(text) ? 220 : 70));

/**
 * `daysAgo` counts backwards and `clockIn` forwards, hence the minus: 2 days ago at 8 becomes
 * `clockIn(-2, 8)`.
 */
const timeOf = ({ daysAgo, hour }: { daysAgo: number; hour: number }) =>
  timestampFromDate(clockIn(-daysAgo, hour));

const since = (at: Timestamp) => ({ occurredAt: at, createdAt: at, updatedAt: at });

/**
 * What `storeSource` needs to know about a file. It sends `content` and `mimeType` to the object
 * store and hands the remaining fields to `createAsset`.
 */
interface StoredFile {
  filename: string;
  mimeType: string;
  content: Uint8Array;
  sourceType: SourceType;
  durationSec?: number;
  createdAt: Timestamp;
}

/** Stores a file, and returns the source with which a moment refers to the file. */
async function storeSource(
  store: Store,
  uid: number,
  key: string,
  { content, mimeType, ...about }: StoredFile,
) {
  // The bytes and the asset record share this key, and the record is created only once the bytes
  // are stored. If storing fails, no asset is left pointing at nothing.
  await store.objects.put(key, mimeType, content);
  const { id: assetId, uri, sizeBytes } = createAsset(store, uid, key, about);
  const { sourceType: type, createdAt } = about;
  return { type, assetId, uri, mimeType, sizeBytes, createdAt };
}

/** Adds a conversation as if the service had recorded, transcribed and summarised it. */
export async function addConversation(store: Store, uid: number, conversation: Conversation) {
  const { state, collections } = store;
  const momentId = BigInt(state.nextId('moment'));
  const at = timeOf(conversation);

  const voices = Object.keys(conversation.speakers);
  // Speakers are numbered by their position in `speakers`, so the first key becomes `speaker-1`,
  // and reordering the keys renumbers them. The key `sam` marks the user's own voice. A key has to
  // exist in `speakers`, or there is no name to show.
  const who = (key: string) => ({
    speakerId: `speaker-${voices.indexOf(key) + 1}`,
    displayName: conversation.speakers[key]!,
    subject: key === 'sam' ? SpeakerSubject.SELF : SpeakerSubject.OTHER,
  });
  let clock = pauseMs;
  // Lays the lines end to end. A first line of 10 Latin letters starts at 400 and lasts 700, which
  // moves the clock to 1500, where the second line starts. Each speaker hums 40 hertz above the
  // one before: 110, 150, 190.
  const turns = conversation.lines.map(([speaker, text]) => {
    const startMs = clock;
    const durationMs = spokenMs(text);
    clock += durationMs + pauseMs;
    return { startMs, durationMs, pitch: 110 + 40 * voices.indexOf(speaker) };
  });
  const segments = conversation.lines.map(([speaker, text], index) =>
    create(TranscriptSegmentSchema, {
      segmentId: `segment-${state.nextId('segment')}`,
      text,
      startMs: BigInt(turns[index]!.startMs),
      durationMs: BigInt(turns[index]!.durationMs),
      origin: TranscriptSegmentOrigin.GENERATED,
      speaker: who(speaker),
      detectedLanguage: conversation.language,
    }),
  );
  // Turns quoted words into a citation of the first line that contains them. The match is exact,
  // including case, and a quote that is found nowhere throws, so a changed line can't silently
  // leave a summary without its source.
  const said: Cite['said'] = (words) => {
    const line = segments.find(({ text }) => text.includes(words));
    if (!line) throw new Error(`No line of “${conversation.title}” contains “${words}”`);
    return [sourceOf(line)];
  };

  // The clock already includes the pause after the last line. Rounding up keeps the whole
  // recording within the stated length: 1500 ms count as 2 seconds.
  const durationSec = Math.ceil(clock / 1000);
  const folder = `${uid}/assets`;
  const recording = await storeSource(store, uid, `${folder}/recording-${momentId}`, {
    filename: `${conversation.title}.wav`,
    mimeType: 'audio/wav',
    content: speechLikeSound(turns),
    sourceType: SourceType.AUDIO,
    durationSec,
    createdAt: at,
  });
  // The index in the key keeps several handouts of one moment apart. They are stored at the same
  // time, but `Promise.all` returns them in the order of the script.
  const handouts = await Promise.all(
    (conversation.handouts ?? []).map(({ content, ...file }, index) =>
      storeSource(store, uid, `${folder}/handout-${momentId}-${index}`, {
        ...file,
        content: new TextEncoder().encode(content),
        createdAt: at,
      }),
    ),
  );
  const runId = runIdOf(momentId);
  const run = { runId, documentId: documentIdOf(momentId), startedAt: at, createdAt: at };
  collections.runs.put(uid, runId, create(RunSchema, run));
  saveTranscript(collections, uid, momentId, segments, at);
  const { title } = conversation;
  // The conversation itself comes first and becomes the summary; whatever follows is a
  // translation. All of them get the same `said`, which searches the spoken lines, so a
  // translation too has to quote the words as they were spoken and not as translated.
  const [summary, ...translations] = [conversation, ...(conversation.translations ?? [])].map(
    (each) => ({
      title: each.title,
      language: each.language,
      sections: each.sections({ said, who }),
    }),
  );
  saveSummary(collections, uid, runId, summary!, at, translations);
  // The moment is put last, when all that it refers to exists. A quote that isn't found throws
  // before this point, so no half-finished moment gets listed.
  collections.moments.put(
    uid,
    momentId,
    create(MomentDetailMessageSchema, {
      moment: {
        id: momentId,
        title,
        type: MomentType.CONVERSATION,
        status: MomentStatus.DONE,
        durationSec,
        summary: conversation.summary,
        ...since(at),
        summaryRunId: runId,
        transcriptRevision: 1n,
        processingGeneration: 1n,
      },
      sources: [recording, ...handouts],
    }),
  );
}

/** Adds the moments that a user has after a few weeks: conversations, a note, and a failed recording. */
export async function addSampleLibrary(store: Store, uid: number) {
  for (const conversation of [birds, workshop, tides, interview, reservations]) {
    await addConversation(store, uid, conversation);
  }
  const note = `Agnes and her forty-two tools, with a picture of the shed.
How to sharpen a chisel in five minutes.
Ask readers what they built over the winter.`;
  const written = timeOf({ daysAgo: 2, hour: 8 });
  const { id: noteId } = createMoment(
    store,
    uid,
    {
      title: 'Ideas for the spring newsletter',
      type: MomentType.NOTE,
      status: MomentStatus.DONE,
      transcriptRevision: 1n,
      ...since(written),
    },
    [{ type: SourceType.TEXT, text: note, createdAt: written }],
  );
  // The note's text is its transcript: a single segment, without times or a speaker. Its id is
  // built from the note's id instead of the segment counter.
  const segments = [{ segmentId: `segment-note-${noteId}`, text: note }];
  // `revision` is 1 here and `transcriptRevision` is 1 in the note above; the two belong together
  // and should change together.
  store.collections.transcripts.put(
    uid,
    noteId,
    create(MomentTranscriptSchema, {
      momentId: String(noteId),
      segments,
      revision: 1n,
      etag: '1',
      generatedAt: written,
      updatedAt: written,
    }),
  );
  // This moment gets no sources, transcript or run. It consists of its status, the error and a
  // length of 14 seconds.
  createMoment(store, uid, {
    title: 'Car park',
    type: MomentType.CONVERSATION,
    status: MomentStatus.FAILED,
    durationSec: 14,
    processingError: {
      code: 'MOMENT_TRANSCRIPTION_EMPTY',
      message: 'The recording holds no speech',
    },
    ...since(timeOf({ daysAgo: 5, hour: 13 })),
  });
}
