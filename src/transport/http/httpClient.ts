import { apiBaseUrl } from '#base/buildConfig.ts';
import { toSearchParams } from '#base/query.ts';
import { thrownMessage } from '#base/thrownMessage.ts';
import { sendFromPage } from './browserHttp.ts';
import { HttpFailure } from './httpFailure.ts';
import type { HttpRequest, HttpResponse, OutgoingRequest, RequestSettings } from './httpRequest.ts';
import { sendNatively } from './nativeHttp.ts';

/** Each method resolves with a response whose status is 200 to 299, and otherwise throws an `HttpFailure`. */
export interface HttpClient {
  request<Data>(request: HttpRequest): Promise<HttpResponse<Data>>;
  get<Data>(url: string, settings?: RequestSettings): Promise<HttpResponse<Data>>;
  delete<Data>(url: string, settings?: RequestSettings): Promise<HttpResponse<Data>>;
  post<Data>(url: string, data?: unknown, settings?: RequestSettings): Promise<HttpResponse<Data>>;
  put<Data>(url: string, data?: unknown, settings?: RequestSettings): Promise<HttpResponse<Data>>;
  patch<Data>(url: string, data?: unknown, settings?: RequestSettings): Promise<HttpResponse<Data>>;
}

/** Returns a client whose methods all send their requests with the given function. */
export function clientOf(send: (request: HttpRequest) => Promise<HttpResponse>): HttpClient {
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

/** Creates a client. `timeLimitMs` is the timeout for requests that set none. */
export const createHttpClient = (timeLimitMs: number, baseUrl: string = apiBaseUrl()): HttpClient =>
  clientOf(async (request) => {
    const { timeoutMs = timeLimitMs } = request;
    const response = await deliver({ ...request, timeoutMs }, baseUrl);
    const { status } = response;
    if (status >= 200 && status < 300) {
      if (isPageForData(request, response))
        throw new HttpFailure('Received a web page instead of data', 'ERR_NETWORK', request);
      return response;
    }
    const code = status >= 500 ? 'ERR_BAD_RESPONSE' : 'ERR_BAD_REQUEST';
    throw new HttpFailure(`Request failed with status code ${status}`, code, request, response);
  });

/**
 * Whether a web page arrived instead of data, such as the sign-in page of a hotel. An empty response doesn't count,
 * because many servers label it as HTML.
 */
const isPageForData = ({ responseType = 'json' }: HttpRequest, { headers, data }: HttpResponse) =>
  ['json', 'stream'].includes(responseType) &&
  /html/i.test(headers['content-type'] ?? '') &&
  data !== '';

type LimitedRequest = HttpRequest & { timeoutMs: number };

/**
 * Sends a request, and returns the response with any status. Throws if the caller aborts the request or the timeout has
 * passed.
 */
async function deliver(request: LimitedRequest, baseUrl: string): Promise<HttpResponse> {
  const { signal, timeoutMs } = request;
  const interruption = new AbortController();
  const cancel = () => interruption.abort(new HttpFailure('canceled', 'ERR_CANCELED', request));
  const endTime = () => {
    const message = `timeout of ${timeoutMs}ms exceeded`;
    interruption.abort(new HttpFailure(message, 'ECONNABORTED', request));
  };
  const timer = timeoutMs > 0 ? setTimeout(endTime, timeoutMs) : undefined;
  signal?.addEventListener('abort', cancel);
  if (signal?.aborted) cancel();
  try {
    interruption.signal.throwIfAborted();
    const outgoing = outgoingRequest(request, baseUrl);
    const response = sendNatively(outgoing, interruption.signal);
    return await (response ?? sendFromPage(outgoing, interruption.signal));
  } catch (failure) {
    interruption.signal.throwIfAborted();
    throw new HttpFailure(thrownMessage(failure), 'ERR_NETWORK', request);
  } finally {
    clearTimeout(timer);
    // Keep the listener for a stream, because the caller can still abort the stream while reading it.
    if (request.responseType !== 'stream') signal?.removeEventListener('abort', cancel);
  }
}

const halfEmoji = /(?<!\\)((?:\\\\)*)\\ud[89a-f][\da-f]{2}/g;

/** Converts data to JSON. Half of an emoji, which the service doesn't accept, becomes a replacement character. */
const jsonOf = (data: unknown) => JSON.stringify(data).replaceAll(halfEmoji, '$1\ufffd');

function outgoingRequest(request: LimitedRequest, baseUrl: string): OutgoingRequest {
  const { method, url, query, data, headers, timeoutMs, keepalive } = request;
  const { responseType = 'json' } = request;
  const address = /^https?:/.test(url) ? url : baseUrl + url;
  const search = query ? toSearchParams(query).toString() : '';
  const settings = {
    method,
    address: search ? `${address}?${search}` : address,
    timeoutMs,
    keepalive,
    responseType,
  };
  if (data === undefined) return { ...settings, headers: { ...headers } };
  const typed = { 'Content-Type': 'application/json', ...headers };
  return { ...settings, headers: typed, body: jsonOf(data) };
}
