import type { Query } from '#base/query.ts';

/** A "stream" can be read while it arrives. */
type AnswerType = 'json' | 'text' | 'arraybuffer' | 'blob' | 'stream';

export interface RequestSettings {
  query?: Query;
  headers?: Record<string, string>;
  /** In milliseconds; 0 for as long as it takes. Of a stream, until its answer begins. */
  timeout?: number;
  signal?: AbortSignal;
  /** What `data` of the answer is to be: "json" when not given. */
  responseType?: AnswerType;
  /** Is sent to its end even when the page is being closed. */
  keepalive?: boolean;
}

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface HttpRequest extends RequestSettings {
  method: HttpMethod;
  /** A path of the API, or a complete address. */
  url: string;
  /** Sent as JSON. */
  data?: unknown;
}

/** A request as it leaves this device. */
export interface OutgoingRequest {
  method: HttpMethod;
  address: string;
  headers: Record<string, string>;
  body?: string;
  timeout: number;
  responseType: AnswerType;
  keepalive?: boolean;
}

export interface HttpAnswer<Data = unknown> {
  status: number;
  /** By name in lower case. */
  headers: Record<string, string>;
  data: Data;
}
