/** Returns a MIME type in lower case and without parameters, for example "audio/webm" for "audio/webm;codecs=opus". */
export const baseMimeType = (mimeType: string): string =>
  mimeType.split(';')[0]!.trim().toLowerCase();
