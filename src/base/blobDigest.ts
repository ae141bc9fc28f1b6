import { md5 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';

const hashes = { md5, sha256 };

export interface DigestRequest {
  blob: Blob;
  algorithm: keyof typeof hashes;
}

/** Returns the hash of a blob. The blob is read as a stream, because it may be too large for memory. */
export async function digestBlob({ blob, algorithm }: DigestRequest): Promise<Uint8Array> {
  const hash = hashes[algorithm].create();
  const reader = blob.stream().getReader();
  try {
    for (let { value } = await reader.read(); value; { value } = await reader.read())
      hash.update(value);
  } finally {
    reader.cancel().catch(() => {});
  }
  return hash.digest();
}
