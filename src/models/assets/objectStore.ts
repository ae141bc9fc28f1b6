import { abortable, waitUnlessAborted } from '#base/abortable.ts';
import { toBase64 } from '#hosts/base64.ts';
import type { MobilePlugins } from '#hosts/mobile.ts';
import { findAndroidNativeHttp } from '#transport/http/nativeHttp.ts';
import { objectStoreResponseError } from './objectStoreError.ts';

/** The slowest connection that an upload may have, in bytes per millisecond (256 kbit/s). */
const slowestLine = 32;

/** Returns the timeout of an upload. With a fixed timeout, large files would never arrive over a slow connection. */
const longestUploadMs = ({ size }: Blob): number => 10 * 60_000 + Math.ceil(size / slowestLine);

const withinUploadTime = <Result>(
  signal: AbortSignal | undefined,
  blob: Blob,
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> =>
  abortable(
    signal,
    (stop) => {
      const timer = setTimeout(
        () => stop(new DOMException('OSS upload timed out', 'TimeoutError')),
        longestUploadMs(blob),
      );
      return () => clearTimeout(timer);
    },
    work,
  );

const send = (url: string, blob: Blob, { signal, ...request }: RequestInit): Promise<Response> =>
  withinUploadTime(signal ?? undefined, blob, (limited) =>
    fetch(url, { ...request, signal: limited }),
  );

/** A multiple of 3, so that the encoded pieces can be joined into one Base64 text. */
const pieceLength = 24 * 1024;

async function encode(blob: Blob, signal: AbortSignal): Promise<string> {
  const bytes = new Uint8Array(await blob.arrayBuffer());
  const pieces: string[] = [];
  for (let start = 0; start < bytes.length; start += pieceLength) {
    signal.throwIfAborted();
    pieces.push(toBase64(bytes.subarray(start, start + pieceLength)));
  }
  return pieces.join('');
}

type NativeRequest = Parameters<MobilePlugins['NativeHttp']['request']>[0];

/**
 * Sends a request through the native application on Android. Returns undefined elsewhere. An abort doesn't cancel the
 * request, but ends the wait for its response.
 */
async function sendNatively(
  signal: AbortSignal | undefined,
  blob: Blob,
  describe: (
    signal: AbortSignal,
  ) => Promise<Pick<NativeRequest, 'url' | 'method' | 'headers' | 'data' | 'dataType'>>,
): Promise<Response | undefined> {
  const plugin = findAndroidNativeHttp();
  if (!plugin) return undefined;
  return withinUploadTime(signal, blob, async (limited) => {
    const sent = describe(limited).then((request) =>
      plugin.request({
        ...request,
        responseType: 'text',
        connectTimeout: 30_000,
        readTimeout: longestUploadMs(blob),
        disableRedirects: true,
        keepUrl: true,
      }),
    );
    const { status, headers, data } = await waitUnlessAborted(sent, limited);
    const isEmpty = [204, 205, 304].includes(status) || data === undefined || data === null;
    const text = typeof data === 'string' ? data : JSON.stringify(data);
    return new Response(isEmpty ? null : text, { status, headers });
  });
}

/**
 * Uploads a file through the native application on Android, where CORS does not apply. Returns undefined elsewhere, and
 * if the headers contain no content type.
 */
export async function nativeObjectStorePut(
  url: string,
  headers: Record<string, string>,
  blob: Blob,
  signal?: AbortSignal,
): Promise<Response | undefined> {
  if (!Object.keys(headers).some((name) => name.toLowerCase() === 'content-type')) return undefined;
  return sendNatively(signal, blob, async (limited) => ({
    url,
    method: 'PUT',
    headers,
    dataType: 'file',
    data: await encode(blob, limited),
  }));
}

/** Uploads a file to a signed URL. `label` names the upload in error messages. */
export async function putIntoObjectStore(
  url: string,
  headers: Record<string, string>,
  blob: Blob,
  label: string,
  signal?: AbortSignal,
): Promise<void> {
  const answer =
    (await nativeObjectStorePut(url, headers, blob, signal)) ??
    (await send(url, blob, { method: 'PUT', headers, body: blob, signal }));
  if (!answer.ok) throw await objectStoreResponseError(answer, label);
}

interface FormFile {
  blob: Blob;
  filename: string;
  contentType: string;
}

async function postFormNatively(
  url: string,
  fields: Record<string, string>,
  { blob, filename, contentType }: FormFile,
  signal?: AbortSignal,
): Promise<Response | undefined> {
  if (!contentType) return undefined;
  return sendNatively(signal, blob, async (limited) => ({
    url,
    method: 'POST',
    headers: { 'Content-Type': 'multipart/form-data' },
    dataType: 'form',
    data: [
      ...Object.entries(fields).map(([name, value]) => ({ type: 'text', name, value })),
      { type: 'file', name: 'file', value: await encode(blob, limited), contentType, filename },
    ],
  }));
}

/** Uploads a file with a signed form. The file must be the last field of the form. */
export async function postObjectStoreForm(
  url: string,
  fields: Record<string, string>,
  file: FormFile,
  signal?: AbortSignal,
): Promise<Response> {
  const answer = await postFormNatively(url, fields, file, signal);
  if (answer) return answer;
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) body.append(name, value);
  body.append('file', file.blob, file.filename);
  return send(url, file.blob, { method: 'POST', body, signal });
}
