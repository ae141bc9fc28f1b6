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
import { VoiceprintSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { Shelf } from './ground/shelf.ts';
import type { State } from './ground/state.ts';

/** What several families of resources read and change. */
export const openShelves = (state: State) => ({
  moments: new Shelf(state, 'moment', MomentDetailMessageSchema),
  folders: new Shelf(state, 'knowledge_folder', KnowledgeFolderSchema),
  assets: new Shelf(state, 'moment_asset', MomentAssetMessageSchema),
  /** By the id of their moment. */
  transcripts: new Shelf(state, 'moment_transcript', MomentTranscriptSchema),
  runs: new Shelf(state, 'summary_run', RunSchema),
  /** By the id of their run. */
  speakerMaps: new Shelf(state, 'speaker_map', RunSpeakerMapSchema),
  documents: new Shelf(state, 'summary_document', SummarizeDocumentSchema),
  voiceprints: new Shelf(state, 'voiceprint', VoiceprintSchema),
  /** Recordings that a device makes or made, with what the service tells about them. */
  recordings: new Shelf(state, 'recording', GetRealtimeRecordingResponseSchema),
  /** What follows belongs to whoever organizes the conference. */
  conferences: new Shelf(state, 'conference', ConferenceSchema),
  venues: new Shelf(state, 'conference_venue', ConferenceVenueSchema),
  sessions: new Shelf(state, 'conference_session', ConferenceSessionSchema),
  broadcasts: new Shelf(state, 'conference_broadcast', ConferenceBroadcastSchema),
  /** Of whoever recorded the video. */
  replayUploads: new Shelf(state, 'conference_replay_upload', ConferenceReplayUploadSchema),
});

export type Shelves = ReturnType<typeof openShelves>;

/** What was said where the run listened. */
export const transcriptOf = ({ transcripts }: Shelves, uid: number, runId = '') =>
  transcripts.with({ runId }).find((found) => found.uid === uid)?.item;
