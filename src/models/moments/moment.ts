import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { type MomentAssetMessage, SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import {
  type MomentMessage,
  type MomentSourceMessage,
  MomentStatus as MomentStatusEnum,
  MomentType as MomentTypeEnum,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';

export type MomentType = WordOf<typeof MomentTypeEnum>;
export type MomentStatus = WordOf<typeof MomentStatusEnum>;
export type MomentSourceType = WordOf<typeof SourceType>;

/** The place of a moment in the knowledge base. */
export interface MomentKnowledge {
  /** Undefined if the moment is in no folder. */
  folder_id?: number;
  folder_name?: string;
  tags: string[];
}

/** A conversation, note or file of the user, with the data that lists need. */
export interface Moment {
  id: number;
  title: string;
  type: MomentType;
  status: MomentStatus;
  occurred_at?: string;
  duration_sec?: number;
  summary?: string;
  /** The run that has written the summary, or is writing it. */
  summary_run_id?: string;
  /** Increases each time the service processes the moment again. */
  processing_generation: number;
  /** Set when the service finishes the live recording without the client. */
  realtime_finalization_accepted: boolean;
  processing_error?: ProcessingError;
  /** Increases with every edit of the transcript. */
  transcript_revision: number;
  transcript_user_edited: boolean;
  created_at?: string;
  updated_at?: string;
  knowledge?: MomentKnowledge;
  /** Shown as long as there is no summary. */
  transcript_preview?: string;
  /** The trace id of the request that created the moment. Only set if the moment was created on this device. */
  request_trace_id?: string;
}

/** Whether the service has finished processing the moment, successfully or not. */
export const isSettled = ({ status }: Pick<Moment, 'status'>): boolean =>
  status === 'done' || status === 'failed';

/** Whether the service is processing the moment, or will start soon. */
export const isUnderWay = ({ status }: Pick<Moment, 'status'>): boolean =>
  status === 'pending' || status === 'processing';

/** A text or file from which a moment was made. */
export interface MomentSource {
  type: MomentSourceType;
  text?: string;
  uri?: string;
  mime_type?: string;
  size_bytes?: number;
  /** The id of the stored file. */
  asset_id?: number;
  thumbnail_uri?: string;
  source_id?: number;
}

export interface MomentAsset {
  id: number;
  uri: string;
  filename: string;
  mime_type: string;
  size_bytes: number;
  duration_sec?: number;
  source_type: MomentSourceType;
  thumbnail_uri?: string;
  created_at?: string;
}

export const parseMoment = (moment: MomentMessage): Moment => ({
  id: toSafeInteger(moment.id, 'id'),
  title: moment.title,
  type: enumWord(MomentTypeEnum, moment.type) ?? 'note',
  status: enumWord(MomentStatusEnum, moment.status) ?? 'uploaded',
  occurred_at: timestampToIso(moment.occurredAt),
  duration_sec: moment.durationSec > 0 ? moment.durationSec : undefined,
  summary: moment.summary || undefined,
  summary_run_id: moment.summaryRunId || undefined,
  processing_generation: Number(moment.processingGeneration),
  realtime_finalization_accepted: moment.realtimeFinalizationAccepted,
  processing_error: mapErrorDetail(moment.processingError),
  transcript_revision: Number(moment.transcriptRevision),
  transcript_user_edited: moment.transcriptUserEdited,
  created_at: timestampToIso(moment.createdAt),
  updated_at: timestampToIso(moment.updatedAt),
  knowledge: moment.knowledge && {
    folder_id: toSafeInteger(moment.knowledge.folderId, 'folder_id') || undefined,
    folder_name: moment.knowledge.folderName || undefined,
    tags: moment.knowledge.tags,
  },
});

export const parseMomentSource = (source: MomentSourceMessage): MomentSource => ({
  type: enumWord(SourceType, source.type) ?? 'file',
  text: source.text || undefined,
  uri: source.uri || undefined,
  mime_type: source.mimeType || undefined,
  size_bytes: Number(source.sizeBytes) || undefined,
  asset_id: toSafeInteger(source.assetId, 'asset_id') || undefined,
  thumbnail_uri: source.thumbnailUri || undefined,
  source_id: toSafeInteger(source.sourceId, 'source_id') || undefined,
});

export const parseMomentAsset = (asset: MomentAssetMessage): MomentAsset => ({
  id: toSafeInteger(asset.id, 'id'),
  uri: asset.uri,
  filename: stripBidiMarks(asset.filename),
  mime_type: asset.mimeType,
  size_bytes: Number(asset.sizeBytes),
  duration_sec: asset.durationSec > 0 ? asset.durationSec : undefined,
  source_type: enumWord(SourceType, asset.sourceType) ?? 'file',
  thumbnail_uri: asset.thumbnailUri || undefined,
  created_at: timestampToIso(asset.createdAt),
});

/** Returns an uploaded file as a source for a moment. */
export const momentSourceFromAsset = (asset: MomentAsset): MomentSource => ({
  type: asset.source_type,
  uri: asset.uri,
  mime_type: asset.mime_type,
  size_bytes: asset.size_bytes,
  asset_id: asset.id,
  thumbnail_uri: asset.thumbnail_uri,
});
