import { randomUuid } from '#base/random.ts';
import {
  GetMomentTranscriptResponseSchema,
  UpdateMomentTranscriptRequestSchema,
  UpdateMomentTranscriptResponseSchema,
} from '#schema/vorlane/moment/v1/transcript_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { canOutlivePage } from '#transport/calls/canOutlivePage.ts';
import { invalidReply, requirePart } from '#transport/calls/replyChecks.ts';
import { errorCode } from '#transport/failures/errors.ts';
import {
  type EditableTranscript,
  mapEditableTranscript,
  type TranscriptEditInput,
} from './editableTranscript.ts';
import { parseTranscriptPage } from './transcriptPage.ts';

export const MOMENT_TRANSCRIPT_SNAPSHOT_ATTEMPTS = 3;

/** Returned if somebody has edited the transcript while its pages were loading. */
const STALE_TRANSCRIPT_SNAPSHOT: unique symbol = Symbol('stale transcript snapshot');

/** Loads a page of the transcript. Returns null if the moment has no transcript. */
async function readPage(momentId: number, pageToken?: string, signal?: AbortSignal) {
  try {
    return await apiCall('GET', `/moments/${momentId}/transcript`, {
      query: { 'page.page_token': pageToken },
      signal,
      reply: GetMomentTranscriptResponseSchema,
      read: parseTranscriptPage,
    });
  } catch (failure) {
    if (errorCode(failure) === 'MOMENT_TRANSCRIPT_NOT_FOUND') return null;
    throw failure;
  }
}

/** Options for loading a transcript. */
export interface TranscriptReader {
  /**
   * Receives the first page of a long transcript. The other pages are loaded after the returned promise has resolved.
   */
  onFirstPage?: (beginning: EditableTranscript) => Promise<void>;
  signal?: AbortSignal;
}

/** Loads all pages and joins them, provided that they have the same revision. */
async function loadMomentTranscriptSnapshot(
  momentId: number,
  reader?: TranscriptReader,
): Promise<EditableTranscript | null | typeof STALE_TRANSCRIPT_SNAPSHOT> {
  let page = await readPage(momentId, undefined, reader?.signal);
  if (!page?.transcript) return null;
  const first = page.transcript;
  if (page.next_page_token) await reader?.onFirstPage?.(first);
  const segments = [...first.segments];
  const seenIds = new Set(segments.map(({ segment_id }) => segment_id));
  const usedTokens = new Set<string>();

  for (let token = page.next_page_token; token; token = page.next_page_token) {
    if (usedTokens.has(token)) throw invalidReply('transcript page cursor repeated');
    usedTokens.add(token);
    page = await readPage(momentId, token, reader?.signal);
    const next = page?.transcript;
    if (!page || next?.revision !== first.revision || next.etag !== first.etag)
      return STALE_TRANSCRIPT_SNAPSHOT;
    for (const segment of next.segments) {
      if (seenIds.has(segment.segment_id))
        throw invalidReply('duplicate transcript segment across pages');
      seenIds.add(segment.segment_id);
      segments.push(segment);
    }
  }
  return { ...first, segments };
}

const editBody = (edit: TranscriptEditInput) =>
  edit.kind === 'delete'
    ? { change: { case: 'deleteSegmentId' as const, value: edit.segment_id } }
    : {
        change: {
          case: 'upsert' as const,
          value: {
            segmentId: edit.segment_id ?? '',
            text: edit.text,
            durationMs: edit.duration_ms ? BigInt(edit.duration_ms) : undefined,
          },
        },
        afterSegmentId: edit.after_segment_id ?? '',
      };

/**
 * Loads the whole transcript. Starts again if somebody edits the transcript during loading. Returns null if the moment
 * has no transcript.
 */
export async function getMomentTranscript(
  momentId: number,
  reader?: TranscriptReader,
): Promise<EditableTranscript | null> {
  for (let attempt = 0; attempt < MOMENT_TRANSCRIPT_SNAPSHOT_ATTEMPTS; attempt += 1) {
    const transcript = await loadMomentTranscriptSnapshot(momentId, reader);
    if (transcript !== STALE_TRANSCRIPT_SNAPSHOT) return transcript;
  }
  throw new Error('Transcript changed while loading; please retry');
}

/**
 * Edits the transcript, and returns its current state. If a retry sends the same `key`, the service doesn't apply the
 * edits twice.
 */
export async function updateMomentTranscript(
  momentId: number,
  edits: readonly TranscriptEditInput[],
  expectedRevision: number,
  key: string = randomUuid(),
): Promise<EditableTranscript> {
  const body = messageBody(UpdateMomentTranscriptRequestSchema, {
    id: BigInt(momentId),
    edits: edits.map(editBody),
    idempotency: { key },
    expectedTranscriptRevision: BigInt(expectedRevision),
  });
  return apiCall('PATCH', `/moments/${momentId}/transcript`, {
    body,
    keepalive: canOutlivePage(body),
    reply: UpdateMomentTranscriptResponseSchema,
    read(reply) {
      const transcript = mapEditableTranscript(requirePart(reply.transcript, 'transcript'));
      if (transcript.revision < Math.max(expectedRevision, 1))
        throw invalidReply('transcript revision is required');
      return transcript;
    },
  });
}
