import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import type { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { Store } from '../store.ts';
import { askForReview, completed, isEditedSince, saveSummary } from '../summary/results.ts';
import { firstWords, summarize } from '../summary/summarize.ts';
import { isPlayable, isRecording, recordingsAmong } from '../upload/recording.ts';
import { changeMoment } from './changeMoment.ts';
import { titleFromSummary } from './madeTitles.ts';

/** Why a moment has no summary. */
const failures = {
  repeated: { code: 'MOMENT_PROCESSING_FAILED', retry: { retryable: true } },
  unreadable: { code: 'MOMENT_RECORDING_UNREADABLE', message: 'The file cannot be played' },
  silent: { code: 'MOMENT_TRANSCRIPTION_EMPTY', message: 'The recording holds no speech' },
} satisfies Record<string, MessageInitShape<typeof ErrorDetailSchema>>;

/** The summary that a moment should get. */
export interface SummaryRequest {
  uid: number;
  /** The id of the moment. */
  id: bigint;
  runId: string;
  level: DetailLevel;
  /** Whether the user has requested a new summary, which may then replace an edited one. */
  regenerating: boolean;
}

/** Writes the summary of a moment, or marks the moment as failed if it has no content. */
export function writeSummary(store: Store, request: SummaryRequest) {
  const { uid, id, runId, level, regenerating } = request;
  const { collections } = store;
  const run = collections.runs.get(uid, runId);
  const before = collections.documents.find(uid, run.documentId);
  // The user was not asked whether the edited summary may be replaced, so keep it.
  if (before && !regenerating && isEditedSince(before, run.startedAt!)) {
    askForReview(collections, uid, completed(run));
    changeMoment(collections, uid, id, { status: MomentStatus.DONE });
    return;
  }
  const transcript = collections.transcripts.find(uid, id);
  const segments = transcript?.segments ?? [];
  const files = unreadFilesOf(store, uid, id);
  if (segments.length === 0 && files.length === 0) {
    const { sources } = collections.moments.get(uid, id);
    const isReadable = recordingsAmong(collections, uid, sources).every(isPlayable);
    markAsFailed(store, request, isReadable ? 'silent' : 'unreadable');
    return;
  }
  const summary = firstWords(segments) || files.join(', ');
  const title = nameOfMoment(
    collections.moments.get(uid, id).moment!.title,
    titleFromSummary(summary),
  );
  const language = transcript?.languages[0] ?? '';
  const sections = summarize(segments, files, level);
  saveSummary(collections, uid, runId, { title, language, sections });
  changeMoment(collections, uid, id, { title, status: MomentStatus.DONE, summary });
}

/** Returns the names of the sources that the service can't read: pictures, documents and links. */
function unreadFilesOf({ collections }: Store, uid: number, id: bigint) {
  const { assets, moments } = collections;
  return moments.get(uid, id).sources.flatMap(({ type, assetId, uri }) => {
    const file = assets.find(uid, assetId);
    return type === SourceType.TEXT || (file && isRecording(file)) ? [] : (file?.filename ?? uri);
  });
}

export function markAsFailed(
  { collections }: Store,
  { uid, id, runId }: SummaryRequest,
  reason: keyof typeof failures,
) {
  const error = create(ErrorDetailSchema, failures[reason]);
  collections.runs.put(uid, runId, {
    ...collections.runs.get(uid, runId),
    status: RunStatus.FAILED,
    error,
    progress: undefined,
    finishedAt: timestampNow(),
  });
  changeMoment(collections, uid, id, { status: MomentStatus.FAILED, processingError: error });
}
