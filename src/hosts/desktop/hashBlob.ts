import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';

const sliceLength = 2 * 1024 * 1024;

/** The SHA-256 of a file that may be too long to be held in memory. */
export async function hashBlobSha256(blob: Blob): Promise<string> {
  const hash = sha256.create();
  for (let start = 0; start < blob.size; start += sliceLength)
    hash.update(new Uint8Array(await blob.slice(start, start + sliceLength).arrayBuffer()));
  return bytesToHex(hash.digest());
}
