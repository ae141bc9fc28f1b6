/*
 * Converts the service's description of an exported file to the application's own form, and throws
 * if an essential part is missing.
 */
import type { ExportArtifact as ExportArtifactMessage } from '#schema/vorlane/summary/v1/export_pb.ts';
import { invalidReply, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A file that the service has created from a moment. */
export interface ExportArtifact {
  export_id: string;
  moment_id: number;
  filename: string;
  mime_type: string;
  size_bytes: number;
  content_hash: string;
  renderer_version: string;
}

export function mapExportArtifact(artifact?: ExportArtifactMessage): ExportArtifact {
  // The empty object lets a missing artifact reach the same error as a missing field.
  const { exportId, momentId, filename, contentHash, rendererVersion } = artifact ?? {};
  // An empty string or an id of 0 counts as missing too. The MIME type and the size are not tested
  // here.
  if (!artifact || !exportId || !momentId || !filename || !contentHash || !rendererVersion)
    throw invalidReply('export artifact is required');
  return {
    export_id: exportId,
    moment_id: toSafeInteger(momentId, 'moment_id'),
    filename,
    mime_type: artifact.mimeType,
    size_bytes: toSafeInteger(artifact.sizeBytes, 'size_bytes'),
    content_hash: contentHash,
    renderer_version: rendererVersion,
  };
}
