/*
 * Picks the document to show from a reply and maps it to a `SummaryDocument`. Replies of the
 * service and JSON within the client take the same path.
 */
import { mapSummaryDocument } from '#models/summary/document.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import {
  type GetSummaryDocumentResponse,
  GetSummaryDocumentResponseSchema,
} from '#schema/agent/summary/v1/document_requests_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import {
  lenientReadOptions,
  requirePart,
  requireResponseBody,
} from '#transport/calls/replyChecks.ts';

export function readSummaryDocument(
  { document, documents, speakerMap }: GetSummaryDocumentResponse,
  language = '',
): SummaryDocument {
  // If no document has the language, `document` is used without an error: with 'de' asked for and
  // only 'fr' in `documents`, the caller gets `document`. `requirePart` comes into play only when
  // both are missing.
  const translation = documents.find((each) => each.language === language);
  return mapSummaryDocument(requirePart(translation ?? document, 'summary document'), speakerMap);
}

/** Reads a summary from JSON that is part of the client, such as an example. */
export const parseSummaryDocumentReply = (json: unknown): SummaryDocument =>
  readSummaryDocument(
    fromJson(GetSummaryDocumentResponseSchema, requireResponseBody(json), lenientReadOptions),
  );
