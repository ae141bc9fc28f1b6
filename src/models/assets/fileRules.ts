import { baseMimeType } from '#base/baseMimeType.ts';
import type { TextKey } from '#i18n/keys.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from './uploadErrors.ts';
import { mediaExtensions, normalizeUploadMimeType } from './uploadMimeType.ts';
import type { AssetKind } from './uploadOptions.ts';

const imageTypes = ['avif', 'bmp', 'gif', 'heic', 'heif', 'jpeg', 'png', 'tiff', 'webp'].map(
  (type) => `image/${type}`,
);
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
const mediaTypes = ['audio/*', 'video/*', ...mediaExtensions];

const typeOf = (file: File): string =>
  baseMimeType(normalizeUploadMimeType(file.name, file.type, 'file'));

const isVideo = (file: File): boolean => typeOf(file).startsWith('video/');
const isMedia = (file: File): boolean => isVideo(file) || typeOf(file).startsWith('audio/');
const isImage = (file: File): boolean => imageTypes.includes(typeOf(file));

/** What a file is to a moment. Of a video, its sound counts. */
function kind(file: File, otherwise: AssetKind = 'file'): AssetKind {
  if (isMedia(file)) return 'audio';
  if (isImage(file)) return 'image';
  return typeOf(file) === 'application/pdf' ? 'pdf' : otherwise;
}

/** The same for a file that becomes a moment of its own: a video can be seen there. */
const importKind = (file: File): AssetKind => (isVideo(file) ? 'file' : 'audio');

/** Says why a file cannot be taken, or nothing. An import makes a recording of it, so only sound will do. */
function check(file: File, { mediaImport = false } = {}): TextKey | undefined {
  const isKnown =
    isMedia(file) || (!mediaImport && (isImage(file) || documentTypes.includes(typeOf(file))));
  if (!isKnown) return mediaImport ? 'errors.fileNotMedia' : 'errors.fileTypeUnsupported';
  if (file.size === 0) return 'errors.fileEmpty';
  return file.size > MAX_DIRECT_UPLOAD_BYTES ? 'errors.fileTooLarge' : undefined;
}

/** A file that is brought as a recording. One without an ending may well be one: only listening will tell. */
const asRecording = (file: File): File =>
  file.name.includes('.') || typeOf(file) !== 'application/octet-stream'
    ? file
    : new File([file], file.name, { type: 'audio/unknown' });

/** Which files may be attached or imported, for every place that takes files. */
export const assetFileRules = {
  check,
  /** The picked files that can be taken, and why the first of the others cannot. */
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
  /** For file inputs. */
  accept: {
    all: [...mediaTypes, ...imageTypes, ...documentTypes].join(),
    image: imageTypes.join(),
    media: mediaTypes.join(),
  },
};
