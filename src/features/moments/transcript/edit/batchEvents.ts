import { beginEditSession } from '#transport/telemetry/editSession.ts';
import {
  sendEditorSessionEvent,
  sendRegenerateDecisionEvent,
  sendTranscriptRevisionConflictEvent,
} from '#transport/telemetry/editorEvents.ts';
import type { TranscriptEditInput } from '#models/transcripts/editableTranscript.ts';

/** Returns functions that report to the service how the user edits the lines of a run. Failed reports are ignored. */
export function batchEvents(runId: string) {
  const { id, startedAt } = beginEditSession();
  const report = (send: () => Promise<unknown>) => void (runId && send().catch(() => {}));
  return {
    ended: (outcome: 'submitted' | 'abandoned', changes: number) =>
      report(() => sendEditorSessionEvent(id, runId, startedAt, outcome, changes, 0)),
    refused: (expected: number, observed: number, edits: readonly TranscriptEditInput[]) =>
      report(() =>
        sendTranscriptRevisionConflictEvent(id, startedAt, runId, expected, observed, edits),
      ),
    /** Reports whether the user wants a new summary of the transcript that was saved at `savedAt`. */
    decided: (decision: 'now' | 'later' | 'not_selected', savedAt: number) =>
      report(() => sendRegenerateDecisionEvent(id, runId, decision, Date.now() - savedAt)),
  };
}
