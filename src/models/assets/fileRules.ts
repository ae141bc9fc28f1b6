import { baseMimeType } from '#base/baseMimeType.ts';
import { isAppleMobileDevice } from '#hosts/visitorDevice.ts';
import type { TextKey } from '#i18n/keys.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from './uploadErrors.ts';
import { extensionsOf, mediaExtensions, normalizeUploadMimeType } from './uploadMimeType.ts';
import type { AssetKind } from './uploadOptions.ts';

const imageTypes = ['avif', 'bmp', 'gif', 'heic', 'heif', 'jpeg', 'png', 'tiff', 'webp'].map(
  (type) => `image/${type}`,
);
/**
 * Safari on iPhones and iPads converts pictures to JPEG if a field doesn't accept HEIC. Most other browsers can't show
 * HEIC.
 */
const acceptedImageTypes = (): string[] =>
  isAppleMobileDevice(navigator.userAgent, navigator.maxTouchPoints)
    ? imageTypes.filter((type) => !['image/heic', 'image/heif'].includes(type))
    : imageTypes;

const textTypes = ['csv', 'html', 'markdown', 'plain'].map((type) => `text/${type}`);
const documentTypes = [
  'application/pdf',
  'application/json',
  'application/rtf',
  'application/msword',
  'application/vnd.ms-excel',
  'application/vnd.ms-powerpoint',
  'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  ...textTypes,
];
const documentExtensions = extensionsOf((type) => documentTypes.includes(type));
const mediaTypes = ['audio/*', 'video/*', ...mediaExtensions];

const typeOf = (file: File): string =>
  baseMimeType(normalizeUploadMimeType(file.name, file.type, 'file'));

const isVideo = (file: File): boolean => typeOf(file).startsWith('video/');
const isMedia = (file: File): boolean => isVideo(file) || typeOf(file).startsWith('audio/');
const isImage = (file: File): boolean => imageTypes.includes(typeOf(file));

/**
 * Returns the kind under which a file is added to a moment. A video counts as audio, because the moment uses only its
 * sound.
 */
function kind(file: File, otherwise: AssetKind = 'file'): AssetKind {
  if (isMedia(file)) return 'audio';
  if (isImage(file)) return 'image';
  return typeOf(file) === 'application/pdf' ? 'pdf' : otherwise;
}

/**
 * Returns the kind of a file from which a new moment is made. A video is stored as `file`, so that the moment can show
 * the video, not only play its sound.
 */
const importKind = (file: File): AssetKind => (isVideo(file) ? 'file' : 'audio');

/**
 * Returns the text key of the reason why a file is refused, or undefined for an accepted file. `mediaImport` allows
 * only audio and video.
 */
function check(file: File, { mediaImport = false } = {}): TextKey | undefined {
  const isKnown =
    isMedia(file) || (!mediaImport && (isImage(file) || documentTypes.includes(typeOf(file))));
  if (!isKnown)
    return mediaImport ? 'ui2.shellPages.mediaImport.invalid' : 'errors.fileTypeUnsupported';
  if (file.size === 0) return 'errors.fileEmpty';
  return file.size > MAX_DIRECT_UPLOAD_BYTES ? 'errors.fileTooLarge' : undefined;
}

/** Marks a file without an extension as audio, because the user has chosen the file as a recording. */
const asRecording = (file: File): File =>
  file.name.includes('.') || typeOf(file) !== 'application/octet-stream'
    ? file
    : new File([file], file.name, { type: 'audio/unknown' });

/** The rules for files that users attach or import. */
export const assetFileRules = {
  check,
  /** Returns the accepted files, and the reason why the first refused file was refused. */
  admit(files: Iterable<File>): { files: File[]; skippedKey?: TextKey } {
    const picked = [...files];
    return {
      files: picked.filter((file) => !check(file)),
      skippedKey: picked.map((file) => check(file)).find(Boolean),
    };
  },
  asRecording,
  kind,
  importKind,
  isImage,
  isMedia,
  /** Values for the `accept` attribute of file inputs. */
  accept: {
    get all() {
      return [
        ...mediaTypes,
        ...acceptedImageTypes(),
        ...documentTypes,
        ...documentExtensions,
      ].join();
    },
    get image() {
      return acceptedImageTypes().join();
    },
    media: mediaTypes.join(),
  },
};
