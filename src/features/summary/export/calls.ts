/*
 * Describes the two requests of an export: one creates a file from a moment, the other takes the
 * id of that file and returns the address for its download. Both pass the file's description
 * through the same check, so an incomplete reply fails here and not in a caller.
 */
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import {
  CreateExportRequestSchema,
  CreateExportResponseSchema,
  ExportContentType,
  ExportDownloadSchema,
  ExportFormat,
} from '#schema/vorlane/summary/v1/export_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { type ExportArtifact, mapExportArtifact } from './exportArtifact.ts';

export interface ExportInput {
  moment_id: number;
  content_type: WordOf<typeof ExportContentType>;
  format: WordOf<typeof ExportFormat>;
  /** Must be the same for each attempt to create the same file. */
  idempotency_key: string;
}

/** A file, and the address at which the browser can download it for a limited time. */
export interface ExportDownload {
  artifact: ExportArtifact;
  download_url: string;
  expires_at?: string;
}

/**
 * Lets only http and https addresses through, in upper or lower case, so a `data:` address throws.
 * A malformed address makes `new URL` throw, and a valid one is returned in its normalized form.
 */
function readExportUrl(address: string): string {
  if (!/^https?:/i.test(address)) throw new Error('Invalid export URL');
  return new URL(address).href;
}

/**
 * Waits up to 125 seconds for the file. The moment's id must be a whole number, because `BigInt`
 * throws on a fraction.
 */
export const createExport = (input: ExportInput) =>
  apiCall('POST', '/exports', {
    timeoutMs: 125_000,
    body: messageBody(CreateExportRequestSchema, {
      momentId: BigInt(input.moment_id),
      contentType: enumValue(ExportContentType, input.content_type),
      format: enumValue(ExportFormat, input.format),
      idempotency: { key: input.idempotency_key },
    }),
    reply: CreateExportResponseSchema,
    read: ({ artifact }) => mapExportArtifact(artifact),
  });

export const getExportDownload = (exportId: string) =>
  apiCall('GET', path`/exports/${exportId}/download`, {
    reply: ExportDownloadSchema,
    read: ({ artifact, downloadUrl, expiresAt }): ExportDownload => ({
      artifact: mapExportArtifact(artifact),
      download_url: readExportUrl(downloadUrl),
      expires_at: timestampToIso(expiresAt),
    }),
  });
