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

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  // A phone hands over hours of sound like this, and `Uint8Array.from` takes much longer.
  for (let place = 0; place < bytes.length; place += 1) bytes[place] = characters.charCodeAt(place);
  return bytes;
}

/** An address that is the file itself. */
export const dataAddress = (bytes: Uint8Array, type: string): string =>
  `data:${type};base64,${toBase64(bytes)}`;
