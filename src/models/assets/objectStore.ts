import { abortable, waitUnlessAborted } from '#base/abortable.ts';
import { toBase64 } from '#hosts/base64.ts';
import type { MobilePlugins } from '#hosts/mobile.ts';
import { findAndroidNativeHttp } from '#transport/http/nativeHttp.ts';
import { objectStoreResponseError } from './objectStoreError.ts';

/** In bytes in a millisecond: a quarter of a megabit in a second. */
const slowestLine = 32;

/** How long an upload may take, in milliseconds. Whoever stops it sooner on a slow line will never see it arrive. */
const longestUpload = ({ size }: Blob): number => 10 * 60_000 + Math.ceil(size / slowestLine);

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
        longestUpload(blob),
      );
      return () => clearTimeout(timer);
    },
    work,
  );

const send = (url: string, blob: Blob, { signal, ...request }: RequestInit): Promise<Response> =>
  withinUploadTime(signal ?? undefined, blob, (limited) =>
    fetch(url, { ...request, signal: limited }),
  );

/** A multiple of 3, so that the pieces join to one Base64 text. */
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

/** The plugin cannot be stopped: an abort only ends the waiting for it. */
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
        readTimeout: longestUpload(blob),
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

/** Sends bytes through the Android shell, whose transport knows no CORS. Nothing where it cannot be used. */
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

/** Puts bytes where a ticket allows it. `label` names the upload in what its failure says. */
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

/** Sends a signed form, in which the file goes last. */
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
