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

/** In lower-case hexadecimal digits. */
export const hashBlobSha256 = async (blob: Blob, signal?: AbortSignal): Promise<string> =>
  bytesToHex(await digest(blob, sha256.create(), signal));

/** In Base64, as the header "Content-MD5" wants it. */
export const hashBlobMd5 = async (blob: Blob, signal?: AbortSignal): Promise<string> =>
  btoa(String.fromCharCode(...(await digest(blob, md5.create(), signal))));
