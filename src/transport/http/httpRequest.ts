import type { Query } from '#base/query.ts';

type AnswerType = 'json' | 'text' | 'arraybuffer' | 'blob';

export interface RequestSettings {
  query?: Query;
  headers?: Record<string, string>;
  /** In milliseconds. */
  timeout?: number;
  signal?: AbortSignal;
  /** What `data` of the answer is to be: "json" when not given. */
  responseType?: AnswerType;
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
}

export interface HttpAnswer<Data = unknown> {
  status: number;
  /** By name in lower case. */
  headers: Record<string, string>;
  data: Data;
}
