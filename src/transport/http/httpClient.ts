import axios, { type AxiosInstance } from 'axios';
import { apiBaseUrl } from './buildConfig.ts';
import { sendNatively } from './nativeHttp.ts';

export interface RequestSettings {
  /** Values that are null or absent are not sent. A name that repeats needs `URLSearchParams`. */
  params?: Record<string, unknown> | URLSearchParams;
  headers?: Record<string, string>;
  /** In milliseconds. */
  timeout?: number;
  signal?: AbortSignal;
  /** What `data` of the answer is to be; parsed JSON when not given. */
  responseType?: 'text' | 'arraybuffer' | 'blob';
}

export interface HttpAnswer<Data = unknown> {
  status: number;
  /** By name in lower case. */
  headers: Record<string, unknown>;
  data: Data;
}

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** Every call resolves with an answer of status 200 to 299 and fails with an `HttpFailure` otherwise. */
export interface HttpClient {
  request<Data>(
    call: RequestSettings & { method: HttpMethod; url: string; data?: unknown },
  ): Promise<HttpAnswer<Data>>;
  get<Data>(path: string, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  delete<Data>(path: string, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  post<Data>(path: string, data?: unknown, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  put<Data>(path: string, data?: unknown, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
  patch<Data>(path: string, data?: unknown, settings?: RequestSettings): Promise<HttpAnswer<Data>>;
}

export function createHttpClient(timeout: number, baseURL: string = apiBaseUrl()): AxiosInstance {
  return axios.create({
    baseURL,
    timeout,
    adapter: (config) => sendNatively(config) ?? axios.getAdapter('xhr')(config),
    // The service sets no such cookie, and looking for one would delay every request.
    xsrfCookieName: '',
  });
}
