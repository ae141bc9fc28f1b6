/*
 * Names a blob of sound after its MIME type: the type picks the extension, which replaces that of
 * the given name, so `talk.webm` of type `audio/mpeg` becomes `talk.mp3`.
 */
import { baseMimeType } from '#base/baseMimeType.ts';

const extensions: Record<string, string> = {
  'audio/mpeg': 'mp3',
  'audio/mp4': 'm4a',
  'audio/ogg': 'ogg',
  'audio/wav': 'wav',
};

/**
 * A type outside the table ends as webm.
 */
export const audioExtensionForMime = (mimeType: string): string =>
  extensions[baseMimeType(mimeType)] ?? 'webm';

/** Gives a file name another extension, or its first one. */
export const withExtension = (name: string, extension: string): string =>
  `${name.replace(/\.[^./\\]+$/, '')}.${extension}`;

export const fileWithAudioExtension = (audio: Blob, name: string): File =>
  new File([audio], withExtension(name, audioExtensionForMime(audio.type)), {
    type: audio.type || 'application/octet-stream',
  });
