import { SummarizeDocumentSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { MomentTranscriptSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { ConferenceBroadcastSchema } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  ConferenceSchema,
  ConferenceVenueSchema,
} from '#schema/vorlane/conference/v1/conference_pb.ts';
import { ConferenceReplayUploadSchema } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { MomentAssetMessageSchema } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { KnowledgeFolderSchema } from '#schema/vorlane/moment/v1/knowledge_pb.ts';
import { MomentDetailMessageSchema } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { GetRealtimeRecordingResponseSchema } from '#schema/vorlane/recording/v1/service_pb.ts';
import { RecordingUploadSchema } from '#schema/vorlane/recording/v1/upload_pb.ts';
import { VoiceprintSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { Collection } from './core/collection.ts';
import type { State } from './core/state.ts';

/** Opens the collections that several controllers read and change. */
export const openCollections = (state: State) => ({
  moments: new Collection(state, 'moment', MomentDetailMessageSchema),
  folders: new Collection(state, 'knowledge_folder', KnowledgeFolderSchema),
  assets: new Collection(state, 'moment_asset', MomentAssetMessageSchema),
  /** The key is the moment's id. */
  transcripts: new Collection(state, 'moment_transcript', MomentTranscriptSchema),
  runs: new Collection(state, 'summary_run', RunSchema),
  /** The key is the run's id. */
  speakerMaps: new Collection(state, 'speaker_map', RunSpeakerMapSchema),
  documents: new Collection(state, 'summary_document', SummarizeDocumentSchema),
  voiceprints: new Collection(state, 'voiceprint', VoiceprintSchema),
  /** Recordings that are running or have ended, in the form in which clients get them. */
  recordings: new Collection(state, 'recording', GetRealtimeRecordingResponseSchema),
  /** Uploads of recordings that arrive in pieces. */
  recordingUploads: new Collection(state, 'recording_upload', RecordingUploadSchema),
  /** Conferences, venues, sessions and broadcasts belong to the organizer of the conference. */
  conferences: new Collection(state, 'conference', ConferenceSchema),
  venues: new Collection(state, 'conference_venue', ConferenceVenueSchema),
  sessions: new Collection(state, 'conference_session', ConferenceSessionSchema),
  broadcasts: new Collection(state, 'conference_broadcast', ConferenceBroadcastSchema),
  /** Uploads belong to the user who recorded the video. */
  replayUploads: new Collection(state, 'conference_replay_upload', ConferenceReplayUploadSchema),
});

export type Collections = ReturnType<typeof openCollections>;

/** Returns the id of the run that transcribes and summarises a moment: "run-7" for moment 7. */
export const runIdOf = (momentId: bigint | string) => `run-${momentId}`;

/** Returns the id of the summary of a moment: "document-7" for moment 7. */
export const documentIdOf = (momentId: bigint | string) => `document-${momentId}`;

/**
 * Returns the id of the moment to which a run or summary belongs. Runs for texts that a program sends have no moment:
 * for "run-input-5", returns "input-5", which no moment has. So never convert the result to a number.
 */
export const momentIdOf = (id: string) => id.replace(/^(run|document)-/, '');
