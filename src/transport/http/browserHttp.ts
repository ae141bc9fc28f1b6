import type { HttpAnswer, OutgoingRequest } from './httpRequest.ts';

/** Sends a request with `fetch`. */
export async function sendFromPage(
  { address, responseType, ...settings }: OutgoingRequest,
  signal: AbortSignal,
): Promise<HttpAnswer> {
  try {
    // Bypass the browser's cache, which would make a read wait for an earlier write to the same URL.
    const answer = await fetch(address, { ...settings, signal, cache: 'no-store' });
    return {
      status: answer.status,
      headers: Object.fromEntries(answer.headers),
      data: await read(answer, responseType),
    };
  } catch {
    // Replace the message, because each browser has its own.
    throw new Error('Network Error');
  }
}

/** Reads the body of a response. The body of an error is always read as JSON. Invalid JSON is returned as text. */
async function read(
  answer: Response,
  expectedType: OutgoingRequest['responseType'],
): Promise<unknown> {
  const type = answer.ok ? expectedType : 'json';
  if (type === 'arraybuffer') return answer.arrayBuffer();
  if (type === 'blob') return answer.blob();
  if (type === 'stream') return answer.body;
  // For a large response, this is several times faster than `answer.text()`.
  const text = new TextDecoder().decode(await answer.arrayBuffer());
  if (type === 'text') return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
