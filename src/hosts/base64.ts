/** Few enough to pass as arguments of one call. */
const pieceLength = 8192;

/** Native shells take and give bytes as Base64 text. */
export function toBase64(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += pieceLength)
    text += String.fromCharCode(...bytes.subarray(start, start + pieceLength));
  return btoa(text);
}

/** The same for addresses, which keep some of its signs for themselves. */
export const toBase64Url = (bytes: Uint8Array): string =>
  toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');

export const fromBase64 = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text), (character) => character.charCodeAt(0));

/** An address that is the file itself. */
export const dataAddress = (bytes: Uint8Array, type: string): string =>
  `data:${type};base64,${toBase64(bytes)}`;
