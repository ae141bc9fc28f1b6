import type { AssetKind } from './uploadOptions.ts';

const typesByExtension: Record<string, string> = {
  aac: 'audio/aac',
  aif: 'audio/aiff',
  aiff: 'audio/aiff',
  amr: 'audio/amr',
  caf: 'audio/x-caf',
  flac: 'audio/flac',
  m4a: 'audio/mp4',
  m4b: 'audio/mp4',
  mka: 'audio/x-matroska',
  mp3: 'audio/mpeg',
  oga: 'audio/ogg',
  ogg: 'audio/ogg',
  opus: 'audio/ogg',
  wav: 'audio/wav',
  weba: 'audio/webm',
  wma: 'audio/x-ms-wma',
  '3g2': 'video/3gpp2',
  '3gp': 'video/3gpp',
  avi: 'video/x-msvideo',
  m4v: 'video/mp4',
  mkv: 'video/x-matroska',
  mov: 'video/quicktime',
  mp4: 'video/mp4',
  mpeg: 'video/mpeg',
  mpg: 'video/mpeg',
  ogv: 'video/ogg',
  webm: 'video/webm',
  wmv: 'video/x-ms-wmv',
  avif: 'image/avif',
  bmp: 'image/bmp',
  gif: 'image/gif',
  heic: 'image/heic',
  heif: 'image/heif',
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  png: 'image/png',
  svg: 'image/svg+xml',
  tif: 'image/tiff',
  tiff: 'image/tiff',
  webp: 'image/webp',
  csv: 'text/csv',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  html: 'text/html',
  json: 'application/json',
  markdown: 'text/markdown',
  md: 'text/markdown',
  pdf: 'application/pdf',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  rtf: 'application/rtf',
  txt: 'text/plain',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xml: 'application/xml',
  zip: 'application/zip',
};

/**
 * Returns the extensions of these types. File inputs need them, because some systems don't know the type of every file.
 */
export const extensionsOf = (isIncluded: (type: string) => boolean): string[] =>
  Object.entries(typesByExtension)
    .filter(([, type]) => isIncluded(type))
    .map(([extension]) => `.${extension}`);

/** The extensions of audio and video files. */
export const mediaExtensions = extensionsOf((type) => /^(audio|video)\//.test(type));

/** Types that browsers declare for unknown formats. */
const genericTypes = new Set(['', 'application/octet-stream', 'binary/octet-stream']);

const usualNames: Record<string, string> = {
  'application/x-pdf': 'application/pdf',
  'application/x-zip-compressed': 'application/zip',
  'image/jpg': 'image/jpeg',
  'image/pjpeg': 'image/jpeg',
  'image/x-png': 'image/png',
  'text/rtf': 'application/rtf',
  'text/x-markdown': 'text/markdown',
};

/**
 * Returns the MIME type under which a file is stored. Browsers and operating systems name the type of the same file
 * differently, or not at all.
 */
export function normalizeUploadMimeType(
  filename: string,
  declaredType: string,
  kind: AssetKind,
): string {
  const declared = declaredType.trim();
  const type = declared.toLowerCase();
  const byName = typesByExtension[/\.([^.]+)$/.exec(filename)?.[1]?.toLowerCase() ?? ''];
  const isPlainXml = type === 'application/xml' || type === 'text/xml';
  if (byName === 'image/svg+xml' && isPlainXml) return byName;
  // Keep the letter case of the declared type, because its parameters name the codec.
  if (/^(audio|video)\//.test(type)) return declared;
  if (!genericTypes.has(type)) return usualNames[type] ?? type;
  if (byName) return byName;
  if (kind === 'image' || kind === 'audio') return `${kind}/unknown`;
  return type || 'application/octet-stream';
}
