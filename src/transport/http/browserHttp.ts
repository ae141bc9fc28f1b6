import type { HttpResponse, OutgoingRequest } from './httpRequest.ts';

/** Sends a request with `fetch`. */
export async function sendFromPage(
  { address, responseType, ...settings }: OutgoingRequest,
  signal: AbortSignal,
): Promise<HttpResponse> {
  try {
    // Bypass the browser's cache, which would make a read wait for an earlier write to the same URL.
    const response = await fetch(address, { ...settings, signal, cache: 'no-store' });
    return {
      status: response.status,
      headers: Object.fromEntries(response.headers),
      data: await read(response, responseType),
    };
  } catch {
    // Replace the message, because each browser has its own.
    throw new Error('Network Error');
  }
}

/** Reads the body of a response. The body of an error is always read as JSON. Invalid JSON is returned as text. */
async function read(
  response: Response,
  expectedType: OutgoingRequest['responseType'],
): Promise<unknown> {
  const type = response.ok ? expectedType : 'json';
  if (type === 'arraybuffer') return response.arrayBuffer();
  if (type === 'blob') return response.blob();
  if (type === 'stream') return response.body;
  // For a large response, this is several times faster than `response.text()`.
  const text = new TextDecoder().decode(await response.arrayBuffer());
  if (type === 'text') return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
