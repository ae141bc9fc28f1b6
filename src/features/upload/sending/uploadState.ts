import { timestampMs } from '@bufbuild/protobuf/wkt';
import { parseMomentAsset } from '#models/moments/moment.ts';
import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Copy } from '../copies/copy.ts';
import { afterProgress } from '../copies/retries.ts';

const nextLookMs = 2000;

function finalizingChanges(upload?: RecordingUpload): Partial<Copy> {
  const nextRetryMs = upload?.nextRetryAt ? timestampMs(upload.nextRetryAt) : 0;
  return {
    phase: 'FINALIZING',
    ...afterProgress,
    nextRetryAt: nextRetryMs > Date.now() ? nextRetryMs : Date.now() + nextLookMs,
    error: upload?.processingError?.message || undefined,
  };
}

function completedChanges({ asset }: RecordingUpload): Partial<Copy> {
  if (!asset) throw new Error('Completed recording has no asset');
  return { phase: 'COMPLETED', ...afterProgress, asset: parseMomentAsset(asset) };
}

/**
 * Returns the changes to a copy after the service has received everything. If the response has no status, the service
 * is asked again later.
 */
export const deliveredChanges = (upload?: RecordingUpload): Partial<Copy> =>
  upload?.status === Status.COMPLETED ? completedChanges(upload) : finalizingChanges(upload);
