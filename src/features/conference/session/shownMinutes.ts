import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import type { SummaryDocument } from '#models/summary/records.ts';

/** The minutes in the chosen language, if there are any, else as they were written. */
export const shownMinutes = (
  { summary_document, summary_documents }: ConferenceSessionDetailRecord,
  language: string,
): SummaryDocument | null =>
  (language && summary_documents.find((document) => document.language === language)) ||
  summary_document;
