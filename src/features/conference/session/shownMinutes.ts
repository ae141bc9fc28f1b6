import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import type { SummaryDocument } from '#models/summary/records.ts';

/** Returns the summary of a session in the chosen language or, without a translation, in the original language. */
export const shownMinutes = (
  { summary_document, summary_documents }: ConferenceSessionDetailRecord,
  language: string,
): SummaryDocument | null =>
  (language && summary_documents.find((document) => document.language === language)) ||
  summary_document;
