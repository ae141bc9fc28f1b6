import type { HttpAnswer, OutgoingRequest } from './httpRequest.ts';

/** Sends a request with `fetch`. */
export async function sendFromPage(
  { address, responseType, ...settings }: OutgoingRequest,
  signal: AbortSignal,
): Promise<HttpAnswer> {
  try {
    // Bypass the browser's cache. It handles requests for the same URL one after another, so a read would wait for an
    // earlier write.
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

/**
 * Reads the body of a response. The body of an error is always read as JSON. If the JSON is invalid, as in the web page
 * of a gateway, returns the text.
 */
async function read(answer: Response, wanted: OutgoingRequest['responseType']): Promise<unknown> {
  const type = answer.ok ? wanted : 'json';
  if (type === 'arraybuffer') return answer.arrayBuffer();
  if (type === 'blob') return answer.blob();
  if (type === 'stream') return answer.body;
  // `answer.text()` decodes each chunk by itself, which takes several times as long for a large response.
  const text = new TextDecoder().decode(await answer.arrayBuffer());
  if (type === 'text') return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
