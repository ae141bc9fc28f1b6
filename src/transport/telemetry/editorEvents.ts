/*
 * Reports what happens in an open editor, one request per event. The exported functions each build
 * a typed observation and pass it to `send`, which turns it into a request body and resolves to
 * the receipt from the reply. They keep no state of their own, so the caller supplies the session
 * id and, where it is needed, the start time.
 */
import type { EventReceipt } from '#schema/common/v1/event_pb.ts';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import {
  ConflictResolution,
  EditorSessionOutcome,
  RecordUserBehaviorResponseSchema,
  RegenerateDecision,
} from '#schema/vorlane/operations/v1/behavior_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import {
  behaviorEvent,
  behaviorResource,
  editSessionUntilNow,
  type Observation,
  spanOf,
} from './behaviorEvents.ts';

/** Sends an event of an open editor once. A failed event isn't stored for a retry. */
const send = (observation: Observation): Promise<EventReceipt | undefined> =>
  apiCall('POST', '/analytics/behavior-events', {
    body: behaviorEvent(observation),
    reply: RecordUserBehaviorResponseSchema,
    read: ({ receipt }) => receipt,
  });

/**
 * `startedAt` is in milliseconds. A new outcome needs an entry in the lookup table as well as in
 * the parameter type, since the lookup has no fallback.
 */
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

/**
 * Takes only the id of the edit session, not its start. The word for the decision becomes an enum
 * value before it is sent.
 */
export const sendRegenerateDecisionEvent = (
  sessionId: string,
  runId: string,
  decision: WordOf<typeof RegenerateDecision>,
  delayMs: number,
) =>
  send({
    case: 'regenerateDecision',
    value: {
      editSessionId: sessionId,
      sourceRunId: runId,
      decision: enumValue(RegenerateDecision, decision),
      delayMs: spanOf(delayMs),
    },
  });

/** An edit of a transcript that the service has refused, in the format of the editor. */
type RefusedEdit =
  | { kind: 'delete'; segment_id: string }
  | { kind: 'upsert'; segment_id?: string; text: string; after_segment_id?: string };

/**
 * `BigInt` throws a RangeError for a revision that isn't an integer, and it does so at once, not
 * through the returned promise. A missing segment id is written as an empty text. The resolution
 * is the same for every call.
 */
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
