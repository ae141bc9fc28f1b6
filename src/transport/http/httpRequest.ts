import type { Query } from '#base/query.ts';

/** A "stream" can be read while it arrives. */
type DataType = 'json' | 'text' | 'arraybuffer' | 'blob' | 'stream';

export interface RequestSettings {
  query?: Query;
  headers?: Record<string, string>;
  /** 0 means no timeout. For a stream, only the time until the response begins counts. */
  timeoutMs?: number;
  signal?: AbortSignal;
  /** The type of `data` in the response. The default is "json". */
  responseType?: DataType;
  /** Whether the request continues after the page has been closed. */
  keepalive?: boolean;
}

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface HttpRequest extends RequestSettings {
  method: HttpMethod;
  /** A path of the API, or a full URL. */
  url: string;
  /** Sent as JSON. */
  data?: unknown;
}

/** A request in the form in which it is sent. */
export interface OutgoingRequest {
  method: HttpMethod;
  address: string;
  headers: Record<string, string>;
  body?: string;
  timeoutMs: number;
  responseType: DataType;
  keepalive?: boolean;
}

export interface HttpResponse<Data = unknown> {
  status: number;
  /** Values by header name in lower case. */
  headers: Record<string, string>;
  data: Data;
}
