/** A MIME type in lower case, without the parameters that name a codec or a character set. */
export const baseMimeType = (mimeType: string): string =>
  mimeType.split(';')[0]!.trim().toLowerCase();
