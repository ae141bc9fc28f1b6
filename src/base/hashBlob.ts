import { bytesToHex } from '@noble/hashes/utils.js';
import { type DigestRequest, digestBlob } from './blobDigest.ts';

/** In bytes. Shorter blobs are hashed in the page, because that is faster than starting a worker. */
const longBlob = 1_000_000;

/** Hashes in a worker. A long recording takes about a second, which would block the page. */
function digestInWorker(request: DigestRequest, signal?: AbortSignal): Promise<Uint8Array> {
  const worker = new Worker(new URL('./digestWorker.ts', import.meta.url), { type: 'module' });
  const answered = new Promise<Uint8Array>((resolve, reject) => {
    signal?.addEventListener('abort', () => reject(signal.reason));
    // The worker's file may be gone after an update of the client. Then hash in the page.
    worker.onerror = () => resolve(digestBlob(request));
    worker.onmessage = ({ data }: MessageEvent<{ digest: Uint8Array } | { failure: unknown }>) =>
      'digest' in data ? resolve(data.digest) : reject(data.failure);
  });
  worker.postMessage(request);
  return answered.finally(() => worker.terminate());
}

async function digest(request: DigestRequest, signal?: AbortSignal): Promise<Uint8Array> {
  signal?.throwIfAborted();
  const { size } = request.blob;
  const result = await (size < longBlob ? digestBlob(request) : digestInWorker(request, signal));
  signal?.throwIfAborted();
  return result;
}

const sha256Hex = async (blob: Blob, signal?: AbortSignal): Promise<string> =>
  bytesToHex(await digest({ blob, algorithm: 'sha256' }, signal));

/** Hashes that `hashAhead` has started to compute. */
const ahead = new WeakMap<Blob, Promise<string>>();

/** Starts hashing a file that will probably be uploaded, while the user is still reading the form. */
export function hashAhead(blob: Blob): void {
  const hash = sha256Hex(blob);
  ahead.set(blob, hash);
  hash.catch(() => ahead.delete(blob));
}

/** Returns the SHA-256 hash of a blob in lower-case hexadecimal digits. */
export async function hashBlobSha256(blob: Blob, signal?: AbortSignal): Promise<string> {
  const hash = await ahead.get(blob)?.catch(() => undefined);
  signal?.throwIfAborted();
  return hash ?? sha256Hex(blob, signal);
}

/** Returns the MD5 hash of a blob in Base64, as the header "Content-MD5" requires. */
export const hashBlobMd5 = async (blob: Blob, signal?: AbortSignal): Promise<string> =>
  btoa(String.fromCharCode(...(await digest({ blob, algorithm: 'md5' }, signal))));
