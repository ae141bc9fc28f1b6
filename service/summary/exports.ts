/*
 * Creates export files for a moment and hands out addresses to download them. Creating an export
 * stores Markdown in the object store, or finds the existing recording there, and then files an
 * artifact that describes the object. Downloading starts from that artifact and works out the
 * object's key again with the same function, so both calls must agree on where a file is kept.
 */
import { randomUUID } from 'node:crypto';
import { timestampFromDate, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateExportRequestSchema,
  CreateExportResponseSchema,
  type ExportArtifact,
  ExportArtifactSchema,
  ExportContentType,
  ExportDownloadSchema,
  ExportFormat,
} from '#schema/vorlane/summary/v1/export_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import { recordingOf } from '../upload/recording.ts';
import { summaryInMarkdown, transcriptInMarkdown } from './markdown.ts';

/** Files that are made of moments: the recording as it is, everything else in Markdown. */
export const exportFiles: Family = (ground) => {
  const { state, shelves, objects } = ground;
  const artifacts = new Shelf(state, 'export', ExportArtifactSchema);

  function markdownOf(uid: number, momentId: bigint, contentType: ExportContentType) {
    const { title, summaryRunId } = shelves.moments.get(uid, momentId).moment!;
    // Every content type other than a transcript gets the summary, which is reached through the
    // moment's run and that run's document.
    if (contentType === ExportContentType.TRANSCRIPT)
      return transcriptInMarkdown(title, shelves.transcripts.get(uid, momentId).segments);
    const { documentId } = shelves.runs.get(uid, summaryRunId);
    return summaryInMarkdown(shelves.documents.get(uid, documentId));
  }

  /** The name of the file, and where the object store keeps it. */
  function placeOf(asked: Asked, { exportId, momentId, format }: ExportArtifact) {
    const detail = shelves.moments.get(asked.uid, momentId);
    // The key contains the export id, so two exports of the same moment don't overwrite each
    // other. The file name is only the title and may repeat.
    if (format !== ExportFormat.SOURCE_MEDIA) {
      const key = `${asked.uid}/exports/${momentId}/${exportId}`;
      return { key, filename: `${detail.moment!.title}.md` };
    }
    // Nothing is copied for source media. The artifact points to the uploaded recording itself.
    const recording = recordingOf(ground, asked, detail);
    if (recording) return { key: recording.asset.uri, filename: recording.asset.filename };
    throw new Refusal(404, 'EXPORT_CONTENT_NOT_FOUND', 'The moment has no recording');
  }

  async function add(asked: Asked) {
    const { momentId, contentType, format } = read(CreateExportRequestSchema, asked);
    const exportId = randomUUID();
    const artifact = create(ExportArtifactSchema, {
      exportId,
      momentId,
      contentType,
      format,
      rendererVersion: '1',
      createdAt: timestampNow(),
    });
    // This comes before any writing, so a moment without a recording is refused with nothing
    // stored.
    const { key, filename } = placeOf(asked, artifact);
    if (format === ExportFormat.MARKDOWN) {
      const text = markdownOf(asked.uid, momentId, contentType);
      await objects.put(key, 'text/markdown; charset=utf-8', new TextEncoder().encode(text));
    }
    // Markdown was just written under this key, and a recording has its own. Any other format has
    // a key with a fresh id, under which nothing was put, so it ends in the 501.
    const stored = objects.find(key);
    if (!stored)
      throw new Refusal(501, 'EXPORT_FORMAT_UNSUPPORTED', 'The local service writes Markdown only');
    // Type, size and hash are taken from the stored object, not from the request, so they describe
    // the bytes that a client will download.
    const made = artifacts.put(asked.uid, exportId, {
      ...artifact,
      filename,
      mimeType: stored.contentType,
      sizeBytes: BigInt(stored.size),
      contentHash: stored.sha256,
    });
    return reply(CreateExportResponseSchema, { artifact: made, idempotency: {} });
  }

  function download(asked: Asked) {
    const artifact = artifacts.get(asked.uid, asked.params.export!);
    const { key } = placeOf(asked, artifact);
    const { url, expiresAt } = objects.address(asked.headers.host!, key);
    return reply(ExportDownloadSchema, {
      artifact,
      downloadUrl: url,
      expiresAt: timestampFromDate(expiresAt),
    });
  }

  return {
    calls: [
      ['POST', '/exports', 'user', add],
      ['GET', '/exports/{export}/download', 'user', download],
    ],
  };
};
