import type { HttpAnswer, OutgoingRequest } from './httpRequest.ts';

/** Sends a request as the browser does. */
export async function sendFromPage(
  { address, responseType, ...settings }: OutgoingRequest,
  signal: AbortSignal,
): Promise<HttpAnswer> {
  try {
    // From its cache, the browser would let a reading wait for the writing before it.
    const answer = await fetch(address, { ...settings, signal, cache: 'no-store' });
    return {
      status: answer.status,
      headers: Object.fromEntries(answer.headers),
      data: await read(answer, responseType),
    };
  } catch {
    // Every browser has words of its own for this.
    throw new Error('Network Error');
  }
}

/** What calls itself JSON may be the page of a gateway: that stays a text. A failure is read as one, whatever was asked for. */
async function read(answer: Response, wanted: OutgoingRequest['responseType']): Promise<unknown> {
  const type = answer.ok ? wanted : 'json';
  if (type === 'arraybuffer') return answer.arrayBuffer();
  if (type === 'blob') return answer.blob();
  if (type === 'stream') return answer.body;
  // `text()` decodes on the way, piece by piece, which takes a long answer several times as long.
  const text = new TextDecoder().decode(await answer.arrayBuffer());
  if (type === 'text') return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
