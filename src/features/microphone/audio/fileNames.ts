import { baseMimeType } from '#base/baseMimeType.ts';

/** File extensions by MIME subtype. */
const extensions: Record<string, string> = {
  mp4: 'm4a',
  'x-m4a': 'm4a',
  aac: 'm4a',
  mpeg: 'mp3',
  ogg: 'ogg',
  wav: 'wav',
  'x-wav': 'wav',
};

export const extensionForMime = (mimeType: string): string =>
  extensions[baseMimeType(mimeType).split('/')[1] ?? ''] ?? 'webm';

/** Replaces the extension of a file name, or adds one. */
export const withExtension = (name: string, extension: string): string =>
  `${name.replace(/\.[^./\\]+$/, '')}.${extension}`;

export const fileWithAudioExtension = (audio: Blob, name: string): File =>
  new File([audio], withExtension(name, extensionForMime(audio.type)), {
    type: audio.type || 'application/octet-stream',
  });
