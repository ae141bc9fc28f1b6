import type { DescMessage } from '@bufbuild/protobuf';
import { isId } from '#base/isId.ts';
import { isSecureAddress } from '#base/secureAddress.ts';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { shortTraceId } from '#base/traceId.ts';
import { t } from '#i18n/texts.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { fromJson } from '#schema/runtime.ts';
import {
  CompleteMomentAssetUploadResponseSchema,
  type MomentAssetUploadTicket,
  MomentAssetUploadTicketSchema,
} from '#schema/vorlane/moment/v1/asset_upload_pb.ts';
import { lenientReadOptions, timestampToIso } from '#transport/calls/replyChecks.ts';
import { recordTrace } from '#transport/failures/traceRing.ts';
import type { AssetKind } from './uploadOptions.ts';

/** Thrown if a response of the service lacks data that the upload needs. */
export class UploadResponseError extends Error {
  override name = 'UploadResponseError';
}

export type UploadStage = 'ticket' | 'complete';

export function uploadResponseError(
  stage: UploadStage,
  reason: string,
  traceId = '',
): UploadResponseError {
  const cause = `${stage}:${reason}${traceId && `; trace=${shortTraceId(traceId)}`}`;
  const [code, message] =
    stage === 'ticket'
      ? ['UPLOAD_TICKET_INVALID', t('errors.uploadBadResponse')]
      : ['UPLOAD_COMPLETE_INVALID', t('errors.uploadMissingAsset')];
  recordTrace({ trace_id: traceId, status: 200, code, message: `${message} [${cause}]` });
  return new UploadResponseError(t('errors.uploadFailed'), { cause });
}

const commonFields = ['key', 'policy', 'Content-Type'];
const ossFields = ['OSSAccessKeyId', 'Signature'];
const tosFields = ['x-tos-algorithm', 'x-tos-credential', 'x-tos-date', 'x-tos-signature'];

function messageIn<Type extends DescMessage>(type: Type, json: unknown) {
  try {
    return fromJson(type, json, lenientReadOptions);
  } catch {
    return undefined;
  }
}

/**
 * Returns the ticket, or the reason why the response is invalid. The upload URL must be secure, so that nobody can read
 * the file in transit.
 */
export function readTicket(json: unknown): MomentAssetUploadTicket | string {
  const ticket = messageIn(MomentAssetUploadTicketSchema, json);
  if (!ticket) return 'invalid_protojson';
  const { formFields } = ticket;
  if (!ticket.uploadId) return 'missing_upload_id';
  if (!isPlainSecureAddress(ticket.uploadUrl)) return 'insecure_upload_url';
  if (ticket.method !== 'POST') return 'unexpected_method';
  if (!ticket.expiresAt) return 'missing_expires_at';
  const isTos = formFields['x-tos-algorithm'] === 'TOS4-HMAC-SHA256';
  const missing = [...commonFields, ...(isTos ? tosFields : ossFields)].find(
    (name) => !formFields[name],
  );
  if (missing) return `missing_form_field:${missing}`;
  // The ticket must forbid overwriting, so that a late retry cannot damage a stored file.
  if (formFields[isTos ? 'x-tos-forbid-overwrite' : 'x-oss-forbid-overwrite'] !== 'true')
    return 'invalid_forbid_overwrite';
  return 'file' in formFields ? 'unexpected_file_field' : ticket;
}

/** Whether files may be sent to an address. The address must be secure, and contain no user name or password. */
export function isPlainSecureAddress(address: string): boolean {
  if (!isSecureAddress(address)) return false;
  const { username, password } = new URL(address);
  return !username && !password;
}

const kinds: readonly string[] = ['audio', 'image', 'pdf', 'file'] satisfies AssetKind[];

/** Returns the record of the stored file, or the reason why the response is invalid. */
export function readUploadedAsset(json: unknown): MomentAsset | string {
  const reply = messageIn(CompleteMomentAssetUploadResponseSchema, json);
  if (!reply) return 'invalid_protojson';
  const { asset } = reply;
  if (!asset) return 'missing_asset';
  const id = Number(asset.id);
  if (!isId(id)) return 'invalid_asset_id';
  if (!asset.uri) return 'missing_asset_uri';
  if (asset.sizeBytes <= 0) return 'invalid_asset_size';
  if (!kinds.includes(asset.sourceType)) return 'invalid_source_type';
  const createdAt = timestampToIso(asset.createdAt);
  return {
    id,
    uri: asset.uri,
    filename: stripBidiMarks(asset.filename),
    mime_type: asset.mimeType,
    size_bytes: asset.sizeBytes,
    source_type: asset.sourceType as AssetKind,
    ...(asset.durationSec > 0 && { duration_sec: asset.durationSec }),
    ...(asset.thumbnailUri && { thumbnail_uri: asset.thumbnailUri }),
    ...(createdAt && { created_at: createdAt }),
  };
}
