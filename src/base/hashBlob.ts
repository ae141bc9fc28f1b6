import { md5 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';

/** Takes the bytes as they come in: the blob may be too long to be held in memory. */
async function digest(
  blob: Blob,
  hash: { update(bytes: Uint8Array): unknown; digest(): Uint8Array },
  signal?: AbortSignal,
): Promise<Uint8Array> {
  const reader = blob.stream().getReader();
  try {
    for (let { value } = await reader.read(); value; { value } = await reader.read()) {
      signal?.throwIfAborted();
      hash.update(value);
    }
  } finally {
    reader.cancel().catch(() => {});
  }
  signal?.throwIfAborted();
  return hash.digest();
}

const sha256Hex = async (blob: Blob, signal?: AbortSignal): Promise<string> =>
  bytesToHex(await digest(blob, sha256.create(), signal));

/** The hashes of files that were asked for ahead. */
const ahead = new WeakMap<Blob, Promise<string>>();

/** Begins with the hash of a file that will probably be sent: that takes seconds, in which the user still reads. */
export function hashAhead(blob: Blob): void {
  const hash = sha256Hex(blob);
  ahead.set(blob, hash);
  hash.catch(() => ahead.delete(blob));
}

/** In lower-case hexadecimal digits. */
export async function hashBlobSha256(blob: Blob, signal?: AbortSignal): Promise<string> {
  const hash = await ahead.get(blob)?.catch(() => undefined);
  signal?.throwIfAborted();
  return hash ?? sha256Hex(blob, signal);
}

/** In Base64, as the header "Content-MD5" wants it. */
export const hashBlobMd5 = async (blob: Blob, signal?: AbortSignal): Promise<string> =>
  btoa(String.fromCharCode(...(await digest(blob, md5.create(), signal))));
