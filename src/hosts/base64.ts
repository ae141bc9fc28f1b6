/** The number of bytes that can safely be passed as arguments of one call. */
const pieceLength = 8192;

/** Returns bytes as Base64 text. Native shells exchange bytes with the page in this form. */
export function toBase64(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += pieceLength)
    text += String.fromCharCode(...bytes.subarray(start, start + pieceLength));
  return btoa(text);
}

/** Returns Base64 with characters that are allowed in URLs. */
export const toBase64Url = (bytes: Uint8Array): string =>
  toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  // Use a loop: phones return hours of sound in this way, and `Uint8Array.from` is much slower.
  for (let index = 0; index < bytes.length; index += 1) bytes[index] = characters.charCodeAt(index);
  return bytes;
}

/** Returns a `data:` URL with the contents of a file. */
export const dataAddress = (bytes: Uint8Array, type: string): string =>
  `data:${type};base64,${toBase64(bytes)}`;
