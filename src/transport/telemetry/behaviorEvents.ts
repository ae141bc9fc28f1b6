import { timestampFromDate, timestampFromMs } from '@bufbuild/protobuf/wkt';
import { type EditSession, EditSessionSchema } from '#schema/agent/summary/v1/edit_session_pb.ts';
import {
  type EventContext,
  EventContextSchema,
  type EventReceipt,
} from '#schema/common/v1/event_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  ConflictResolution,
  EditorSessionOutcome,
  RecordUserBehaviorRequestSchema,
  RecordUserBehaviorResponseSchema,
  RegenerateDecision,
  type UserBehaviorResourceRef,
  UserBehaviorResourceRefSchema,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { apiCall, messageBody } from '#transport/http/apiCall.ts';
import { randomUuid } from '#transport/http/random.ts';
import { timestampToIso } from '#transport/http/replyChecks.ts';
import { getClientInfo } from './clientInfo.ts';

export type Observation = NonNullable<
  Parameters<typeof messageBody<typeof RecordUserBehaviorRequestSchema>>[1]
>['observation'];

/** What the service says about an event that it took. */
export interface BehaviorReceipt {
  event_id: string;
  behavior_event_id: string;
  /** Whether it had the event already. */
  replayed: boolean;
  accepted_at?: string;
}

export const newBehaviorEventContext = (
  eventId = randomUuid(),
  occurredAt = new Date(),
): EventContext =>
  create(EventContextSchema, {
    eventId,
    occurredAt: timestampFromDate(occurredAt),
    client: getClientInfo(),
  });

export const toBehaviorReceipt = (receipt?: EventReceipt): BehaviorReceipt | undefined =>
  receipt && {
    event_id: receipt.eventId,
    behavior_event_id: receipt.behaviorEventId,
    replayed: receipt.idempotency?.replayed ?? false,
    accepted_at: timestampToIso(receipt.acceptedAt),
  };

/** A span of time as events hold it: whole, and never negative, whatever the clock did. */
export const spanOf = (milliseconds: number, longest = Number.MAX_SAFE_INTEGER): bigint =>
  BigInt(Math.round(Math.min(Math.max(0, milliseconds), longest)));

/** From the start of an edit, in milliseconds since the epoch, until now. */
export const editSessionUntilNow = (id: string, startedAt: number, longest?: number): EditSession =>
  create(EditSessionSchema, {
    editSessionId: id,
    startedAt: timestampFromMs(startedAt),
    durationMs: spanOf(Date.now() - startedAt, longest),
  });

const resourceMembers = {
  run: 'runId',
  document: 'documentId',
  goal: 'goalId',
  relation: 'relationId',
  relation_edge: 'relationEdgeId',
  hotword: 'hotwordId',
  voiceprint: 'voiceprintFeatureId',
  todo: 'todoId',
  schedule: 'scheduleId',
  conversation: 'conversationId',
  suggestion: 'suggestionId',
} as const;

export type BehaviorResourceKind = keyof typeof resourceMembers | 'moment';

export const behaviorResource = (
  kind: BehaviorResourceKind,
  id: string | number,
): UserBehaviorResourceRef =>
  create(UserBehaviorResourceRefSchema, {
    resource:
      kind === 'moment'
        ? { case: 'momentId', value: BigInt(id) }
        : { case: resourceMembers[kind], value: String(id) },
  });

/** Sent at once and never again: for what the editors tell while they are open. */
const send = (observation: Observation): Promise<EventReceipt | undefined> =>
  apiCall('POST', '/analytics/behavior-events', {
    body: messageBody(RecordUserBehaviorRequestSchema, {
      context: newBehaviorEventContext(),
      observation,
    }),
    reply: RecordUserBehaviorResponseSchema,
    read: ({ receipt }) => receipt,
  });

export const sendEditorSessionEvent = (
  sessionId: string,
  runId: string,
  startedAt: number,
  outcome: 'submitted' | 'reverted' | 'abandoned',
  changedItemCount: number,
  editDistance: number,
) =>
  send({
    case: 'editorSession',
    value: {
      editSession: editSessionUntilNow(sessionId, startedAt),
      resource: behaviorResource('run', runId),
      outcome: {
        submitted: EditorSessionOutcome.SUBMITTED,
        reverted: EditorSessionOutcome.REVERTED_TO_ORIGINAL,
        abandoned: EditorSessionOutcome.ABANDONED,
      }[outcome],
      changedItemCount,
      editDistance,
    },
  });

export const sendRegenerateDecisionEvent = (
  sessionId: string,
  runId: string,
  decision: 'now' | 'later' | 'not_selected',
  delayMs: number,
) =>
  send({
    case: 'regenerateDecision',
    value: {
      editSessionId: sessionId,
      sourceRunId: runId,
      decision: {
        now: RegenerateDecision.NOW,
        later: RegenerateDecision.LATER,
        not_selected: RegenerateDecision.NOT_SELECTED,
      }[decision],
      delayMs: spanOf(delayMs),
    },
  });

/** An edit of a transcript that was refused, in the terms of the editor. */
type RefusedEdit =
  | { kind: 'delete'; segment_id: string }
  | { kind: 'upsert'; segment_id?: string; text: string; after_segment_id?: string };

export const sendTranscriptRevisionConflictEvent = (
  sessionId: string,
  startedAt: number,
  runId: string,
  expectedRevision: number,
  observedRevision: number,
  edits: readonly RefusedEdit[],
) =>
  send({
    case: 'transcriptRevisionConflict',
    value: {
      editSession: editSessionUntilNow(sessionId, startedAt),
      runId,
      expectedRevision: BigInt(expectedRevision),
      observedRevision: BigInt(observedRevision),
      draftEdits: edits.map((edit) =>
        edit.kind === 'delete'
          ? { change: { case: 'deleteSegmentId', value: edit.segment_id } }
          : {
              change: {
                case: 'upsert',
                value: { segmentId: edit.segment_id ?? '', text: edit.text },
              },
              afterSegmentId: edit.after_segment_id ?? '',
            },
      ),
      resolution: ConflictResolution.ABANDONED,
    },
  });

export const sendEtagConflictEvent = (
  sessionId: string,
  startedAt: number,
  resource: { kind: BehaviorResourceKind; id: string | number },
  expectedEtag: string,
  observedEtag: string,
) =>
  send({
    case: 'etagConflict',
    value: {
      editSession: editSessionUntilNow(sessionId, startedAt),
      resource: behaviorResource(resource.kind, resource.id),
      expectedEtag,
      observedEtag,
      resolution: ConflictResolution.ABANDONED,
    },
  });
