import { sendFromPage } from './browserHttp.ts';
import { apiBaseUrl } from '#base/buildConfig.ts';
import { HttpFailure } from './httpFailure.ts';
import type { HttpAnswer, HttpRequest, OutgoingRequest, RequestSettings } from './httpRequest.ts';
import { sendNatively } from './nativeHttp.ts';
import { thrownMessage } from '#base/thrownMessage.ts';
import { toSearchParams } from '#base/query.ts';

/** Every call resolves with an answer of status 200 to 299 and fails with an `HttpFailure` otherwise. */
export interface HttpClient {
  request<Data>(request: HttpRequest): Promise<HttpAnswer<Data>>;
  get<Data>(url: string, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  delete<Data>(url: string, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  post<Data>(url: string, data?: unknown, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  put<Data>(url: string, data?: unknown, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  patch<Data>(url: string, data?: unknown, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
}

/** The usual forms of a call, for a way to send one. */
export function clientOf(send: (request: HttpRequest) => Promise<HttpAnswer>): HttpClient {
  const request = send as HttpClient['request'];
  return {
    request,
    get: (url, settings) => request({ ...settings, method: 'GET', url }),
    delete: (url, settings) => request({ ...settings, method: 'DELETE', url }),
    post: (url, data, settings) => request({ ...settings, method: 'POST', url, data }),
    put: (url, data, settings) => request({ ...settings, method: 'PUT', url, data }),
    patch: (url, data, settings) => request({ ...settings, method: 'PATCH', url, data }),
  };
}

/** `timeLimit` holds for calls that set none of their own. */
export const createHttpClient = (timeLimit: number, baseUrl: string = apiBaseUrl()): HttpClient =>
  clientOf(async (request) => {
    const { timeout = timeLimit } = request;
    const answer = await deliver({ ...request, timeout }, baseUrl);
    const { status } = answer;
    if (status >= 200 && status < 300) {
      if (isPageForData(request, answer))
        throw new HttpFailure('A page in place of data', 'ERR_NETWORK', request);
      return answer;
    }
    const code = status >= 500 ? 'ERR_BAD_RESPONSE' : 'ERR_BAD_REQUEST';
    throw new HttpFailure(`Request failed with status code ${status}`, code, request, answer);
  });

/**
 * The sign-in page of a hotel or the notice of a company's proxy: the service has not been reached. Many servers call an
 * empty answer a page, too.
 */
const isPageForData = ({ responseType = 'json' }: HttpRequest, { headers, data }: HttpAnswer) =>
  ['json', 'stream'].includes(responseType) &&
  /html/i.test(headers['content-type'] ?? '') &&
  data !== '';

type LimitedRequest = HttpRequest & { timeout: number };

/** Returns the answer, whatever it says, unless the caller or the end of the time interrupts. */
async function deliver(request: LimitedRequest, baseUrl: string): Promise<HttpAnswer> {
  const { signal, timeout } = request;
  const interruption = new AbortController();
  const cancel = () => interruption.abort(new HttpFailure('canceled', 'ERR_CANCELED', request));
  const endTime = () => {
    const message = `timeout of ${timeout}ms exceeded`;
    interruption.abort(new HttpFailure(message, 'ECONNABORTED', request));
  };
  const timer = timeout > 0 ? setTimeout(endTime, timeout) : undefined;
  signal?.addEventListener('abort', cancel);
  if (signal?.aborted) cancel();
  try {
    interruption.signal.throwIfAborted();
    const outgoing = outgoingRequest(request, baseUrl);
    const answer = sendNatively(outgoing, interruption.signal);
    return await (answer ?? sendFromPage(outgoing, interruption.signal));
  } catch (failure) {
    interruption.signal.throwIfAborted();
    throw new HttpFailure(thrownMessage(failure), 'ERR_NETWORK', request);
  } finally {
    clearTimeout(timer);
    // A stream can be cancelled for as long as it is read.
    if (request.responseType !== 'stream') signal?.removeEventListener('abort', cancel);
  }
}

const halfEmoji = /(?<!\\)((?:\\\\)*)\\ud[89a-f][\da-f]{2}/g;

/** Half of an emoji, which no service takes, becomes the sign for what is missing. */
const jsonOf = (data: unknown) => JSON.stringify(data).replaceAll(halfEmoji, '$1\ufffd');

function outgoingRequest(request: LimitedRequest, baseUrl: string): OutgoingRequest {
  const { method, url, query, data, headers, timeout, keepalive } = request;
  const { responseType = 'json' } = request;
  const address = /^https?:/.test(url) ? url : baseUrl + url;
  const search = query ? toSearchParams(query).toString() : '';
  const settings = {
    method,
    address: search ? `${address}?${search}` : address,
    timeout,
    keepalive,
    responseType,
  };
  if (data === undefined) return { ...settings, headers: { ...headers } };
  const typed = { 'Content-Type': 'application/json', ...headers };
  return { ...settings, headers: typed, body: jsonOf(data) };
}
