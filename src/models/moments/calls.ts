/*
 * Sends the requests that list, create, change and delete moments, and reads the replies into
 * plain records. Words such as "note" become enum names on the way out, and parseMoment turns
 * enums back into words. createMoment remembers the trace id from its response headers under the
 * id of the moment, the calls that return moments here pass them through withMomentRequestTrace,
 * and deleteMoment forgets the trace.
 */
import { traceIdFromHeaders } from '#base/traceId.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { enumName } from '#schema/readers/enumWords.ts';
import {
  AddMomentSourceResponseSchema,
  CreateMomentResponseSchema,
  ListMomentsResponseSchema,
  UpdateMomentResponseSchema,
} from '#schema/vorlane/moment/v1/requests_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { canOutlivePage } from '#transport/calls/canOutlivePage.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import {
  type Moment,
  type MomentSource,
  type MomentStatus,
  type MomentType,
  parseMoment,
  parseMomentSource,
} from './moment.ts';
import { momentReadingApi } from './readingApi.ts';
import {
  forgetMomentRequestTrace,
  rememberMomentRequestTrace,
  withMomentRequestTrace,
} from './requestTraces.ts';

export interface MomentListOptions {
  query?: string;
  type?: MomentType;
  status?: MomentStatus;
  folder_id?: number;
  tag?: string;
  knowledge_only?: boolean;
  offset?: number;
  limit?: number;
}

/** The place of a new moment in the knowledge base. Without `folder_id`, the moment is in no folder. */
export interface KnowledgePlacement {
  folder_id?: number;
  tags?: string[];
}

export interface CreateMomentInput {
  title: string;
  /** The default is "note". */
  type?: MomentType;
  duration_sec?: number;
  occurred_at?: string;
  time_zone?: string;
  /** Each attempt to create the same moment must send the same key. */
  idempotency_key?: string;
  sources?: MomentSource[];
  knowledge?: KnowledgePlacement;
}

/**
 * The undefined source_id overrides the one from the spread, so an id from an earlier reply isn't
 * sent back. The size and the asset id become decimal strings, the form that protobuf's JSON uses
 * for 64-bit integers.
 */
const sourceBody = (source: MomentSource) => ({
  ...source,
  source_id: undefined,
  type: enumName('SOURCE_TYPE', source.type),
  size_bytes: source.size_bytes?.toString(),
  asset_id: source.asset_id?.toString(),
});

/**
 * Fills in both fields of a placement: { folder_id: 7 } becomes folder_id "7" with an empty list
 * of tags, and { tags: ['a'] } gets folder_id "0", which parseMoment reads as no folder. Without a
 * placement, the result is undefined.
 */
const placementBody = (knowledge?: KnowledgePlacement) =>
  knowledge && { folder_id: String(knowledge.folder_id ?? 0), tags: knowledge.tags ?? [] };

export const listMoments = ({ offset = 0, limit = 50, ...filter }: MomentListOptions = {}) =>
  apiCall('GET', '/moments', {
    query: {
      ...filter,
      type: filter.type && enumName('MOMENT_TYPE', filter.type),
      status: filter.status && enumName('MOMENT_STATUS', filter.status),
      knowledge_only: filter.knowledge_only || undefined,
      'page.offset': offset,
      'page.limit': limit,
    },
    reply: ListMomentsResponseSchema,
    read: ({ moments, pageInfo }) => ({
      moments: moments.map((moment) => withMomentRequestTrace(parseMoment(moment))),
      has_more: pageInfo?.hasMore ?? false,
    }),
  });

/**
 * A key in the input takes precedence over the key from withIdempotencyKey. A missing duration is
 * sent as 0, which parseMoment reads back as undefined.
 */
export const createMoment = withIdempotencyKey(({ key }, input: CreateMomentInput) =>
  apiCall('POST', '/moments', {
    body: {
      title: input.title,
      type: enumName('MOMENT_TYPE', input.type ?? 'note'),
      duration_sec: input.duration_sec ?? 0,
      occurred_at: input.occurred_at,
      time_zone: input.time_zone ?? deviceTimeZone(),
      idempotency: { key: input.idempotency_key ?? key },
      sources: (input.sources ?? []).map(sourceBody),
      knowledge: placementBody(input.knowledge),
    },
    reply: CreateMomentResponseSchema,
    read(reply, { headers }): Moment {
      const moment = parseMoment(requirePart(reply.moment, 'moment'));
      // Remember the trace before the next line, which adds it to the returned moment.
      rememberMomentRequestTrace(moment.id, traceIdFromHeaders(headers));
      return withMomentRequestTrace(moment);
    },
  }),
);

/**
 * Takes the key from the caller, unlike createMoment, so the caller has to keep it for another
 * attempt at the same source.
 */
export const addMomentSource = (
  momentId: number,
  source: MomentSource,
  idempotencyKey: string,
  /** Whether the source replaces live audio in which a part was missing. */
  realtimeAudioIncomplete = false,
) =>
  apiCall('POST', `/moments/${momentId}/sources`, {
    body: {
      idempotency: { key: idempotencyKey },
      realtime_audio_incomplete: realtimeAudioIncomplete || undefined,
      source: sourceBody(source),
    },
    reply: AddMomentSourceResponseSchema,
    read: (reply) => ({
      source: parseMomentSource(requirePart(reply.source, 'moment source')),
      realtime_recovery_accepted: reply.realtimeRecoveryAccepted,
    }),
  });

/** Loaded from a separate file, because lists of moments don't need the code that reads summaries. */
export const { getMoment } = momentReadingApi;

export const updateMoment = (
  momentId: number,
  patch: { title?: string; knowledge?: KnowledgePlacement },
) => {
  // The body is built first because canOutlivePage judges it: fetch limits how many bytes
  // keepalive requests may carry.
  const body = { title: patch.title, knowledge: placementBody(patch.knowledge) };
  return apiCall('PATCH', `/moments/${momentId}`, {
    body,
    keepalive: canOutlivePage(body),
    reply: UpdateMomentResponseSchema,
    read(reply) {
      const moment = parseMoment(requirePart(reply.moment, 'moment'));
      // A rename to a visible title must come back with a title. A blank title in the patch skips
      // this check, because an empty title is then a valid reply.
      if (patch.title?.trim()) requirePart(moment.title, 'moment title');
      return withMomentRequestTrace(moment);
    },
  });
};

export async function deleteMoment(momentId: number): Promise<void> {
  await apiCall('DELETE', `/moments/${momentId}`, { keepalive: true });
  // Reached after the request has succeeded. If it fails, the error goes to the caller and the
  // trace stays.
  forgetMomentRequestTrace(momentId);
}
