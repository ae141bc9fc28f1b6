import { abortable } from '#base/abortable.ts';
import { getBackgroundUpload } from '#hosts/desktop/backgroundUpload.ts';
import { t } from '#i18n/texts.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { browserTransport } from './browserTransport.ts';
import { uploadWithCheckpoint } from './checkpointedUpload.ts';
import { uploadThroughDesktop } from './desktopUpload.ts';
import { PermanentUploadError } from './uploadErrors.ts';
import type {
  AssetKind,
  LocalRecordingReference,
  MomentAssetUploadOptions,
} from './uploadOptions.ts';

/**
 * Uploads a file from which a moment can be made. The upload stops when the user signs out, because it must not
 * continue in the account of the next user.
 */
export const uploadMomentAsset = (
  source: File | LocalRecordingReference,
  kind: AssetKind,
  options: MomentAssetUploadOptions = {},
): Promise<MomentAsset> =>
  abortable(
    options.signal,
    (stop) => onSessionReset(() => stop(sessionChanged())),
    async (signal) => {
      const stopped = { ...options, signal };
      const desktop = getBackgroundUpload();
      if (desktop) return uploadThroughDesktop(desktop, source, kind, stopped);
      if ('localRecordingId' in source)
        throw new PermanentUploadError(t('errors.uploadUnsupported'));
      return uploadWithCheckpoint(browserTransport(source, kind, stopped), stopped);
    },
  );
