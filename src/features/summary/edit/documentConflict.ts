/*
 * Detects that a summary document has another revision than the one the page knows, and reports
 * such a conflict to the analytics.
 */
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import type { BehaviorEditSession } from '#transport/telemetry/editSession.ts';
import { summaryDocumentsApi } from '../documents/api.ts';
import type { SummaryDocument } from '#records/summary/records.ts';

type KnownDocument = Pick<SummaryDocument, 'document_id' | 'revision'>;

/** The document as it is now, if somebody has changed it. One that cannot be read counts as unchanged. */
export async function readNewerDocument(
  { document_id, revision }: KnownDocument,
  language?: string,
): Promise<SummaryDocument | undefined> {
  try {
    const current = await summaryDocumentsApi.getSummaryDocument(document_id, language);
    // Any other revision counts as newer, even a lower number.
    return current.revision === revision ? undefined : current;
  } catch {
    return undefined;
  }
}

/**
 * Passes on the known revision first and the observed one second, both as strings.
 */
export function recordDocumentConflict(
  { document_id: id, revision }: KnownDocument,
  observed: number,
  session: BehaviorEditSession,
): void {
  recordEtagConflict(session, { type: 'document', id }, String(revision), String(observed));
}
