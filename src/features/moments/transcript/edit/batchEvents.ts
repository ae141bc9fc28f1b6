import { beginEditSession } from '#transport/telemetry/editSession.ts';
import {
  sendEditorSessionEvent,
  sendRegenerateDecisionEvent,
  sendTranscriptRevisionConflictEvent,
} from '#transport/telemetry/editorEvents.ts';
import type { TranscriptEditInput } from '#models/transcripts/editableTranscript.ts';

/** Tells the service how the lines that belong to a run are edited. Nobody waits for that, and nobody misses it. */
export function batchEvents(runId: string) {
  const { id, startedAt } = beginEditSession();
  const tell = (send: () => Promise<unknown>) => void (runId && send().catch(() => {}));
  return {
    ended: (outcome: 'submitted' | 'abandoned', changes: number) =>
      tell(() => sendEditorSessionEvent(id, runId, startedAt, outcome, changes, 0)),
    refused: (expected: number, observed: number, edits: readonly TranscriptEditInput[]) =>
      tell(() =>
        sendTranscriptRevisionConflictEvent(id, startedAt, runId, expected, observed, edits),
      ),
    /** Whether there is to be a new summary of what was saved at that time. */
    decided: (decision: 'now' | 'later' | 'not_selected', savedAt: number) =>
      tell(() => sendRegenerateDecisionEvent(id, runId, decision, Date.now() - savedAt)),
  };
}
