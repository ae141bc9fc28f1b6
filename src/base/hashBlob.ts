import { md5 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';

const sliceLength = 2 * 1024 * 1024;
/** A browser takes longer to fetch a slice than to hash it, but fetches several at once. */
const readAhead = 4;

/** Reads slice by slice: the blob may be too long to be held in memory. */
async function digest(
  blob: Blob,
  hash: { update(bytes: Uint8Array): unknown; digest(): Uint8Array },
  signal?: AbortSignal,
): Promise<Uint8Array> {
  const slices: Promise<ArrayBuffer>[] = [];
  let start = 0;
  const readNext = () => {
    if (start >= blob.size) return;
    const slice = blob.slice(start, start + sliceLength).arrayBuffer();
    // The failure counts when it is its turn.
    slice.catch(() => {});
    slices.push(slice);
    start += sliceLength;
  };
  for (let count = 0; count < readAhead; count += 1) readNext();
  for (let slice = slices.shift(); slice; slice = slices.shift()) {
    signal?.throwIfAborted();
    hash.update(new Uint8Array(await slice));
    readNext();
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
