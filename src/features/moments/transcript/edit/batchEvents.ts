import type { TranscriptEditInput } from '#models/transcripts/editableTranscript.ts';
import {
  sendEditorSessionEvent,
  sendRegenerateDecisionEvent,
  sendTranscriptRevisionConflictEvent,
} from '#transport/telemetry/editorEvents.ts';
import { beginEditSession } from '#transport/telemetry/editSession.ts';

/** Returns functions that report to the service how the user edits the lines of a run. Failed reports are ignored. */
export function batchEvents(runId: string) {
  const { id, startedAt } = beginEditSession();
  /** The time of the last save. */
  let savedAt: number | undefined;
  let isDecided = false;
  const report = (send: () => Promise<unknown>) => void (runId && send().catch(() => {}));
  return {
    saved(changes: number): void {
      savedAt = Date.now();
      report(() => sendEditorSessionEvent(id, runId, startedAt, 'submitted', changes, 0));
    },
    refused: (expected: number, observed: number, edits: readonly TranscriptEditInput[]) =>
      report(() =>
        sendTranscriptRevisionConflictEvent(id, startedAt, runId, expected, observed, edits),
      ),
    /** Reports whether the user wants a new summary after a save. Only the first decision is reported. */
    decided(decision: 'now' | 'later' | 'not_selected'): void {
      if (isDecided || savedAt === undefined) return;
      isDecided = true;
      const delayMs = Date.now() - savedAt;
      report(() => sendRegenerateDecisionEvent(id, runId, decision, delayMs));
    },
    /** Reports that the editor was closed without any save. */
    abandoned(changes: number): void {
      if (savedAt !== undefined) return;
      report(() => sendEditorSessionEvent(id, runId, startedAt, 'abandoned', changes, 0));
    },
  };
}
