import { bytesToHex } from '@noble/hashes/utils.js';
import { type DigestRequest, digestBlob } from './blobDigest.ts';

/** In bytes. What is shorter is hashed before a worker has begun, and nobody notices. */
const longBlob = 1_000_000;

/** The page stays free meanwhile: a long recording takes a second. */
function digestInWorker(request: DigestRequest, signal?: AbortSignal): Promise<Uint8Array> {
  const worker = new Worker(new URL('./digestWorker.ts', import.meta.url), { type: 'module' });
  const answered = new Promise<Uint8Array>((resolve, reject) => {
    signal?.addEventListener('abort', () => reject(signal.reason));
    // An update of the client may have taken its file away.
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
  btoa(String.fromCharCode(...(await digest({ blob, algorithm: 'md5' }, signal))));
