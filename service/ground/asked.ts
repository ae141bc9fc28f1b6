import type { IncomingHttpHeaders } from 'node:http';

/** Who may ask: everyone, or only a signed-in user. */
export type Caller = 'anyone' | 'user';

/** A request as a family of resources sees it. */
export interface Asked {
  method: string;
  /** The address below the API's base path. */
  path: string;
  headers: IncomingHttpHeaders;
  query: URLSearchParams;
  /** The JSON body as it came; an empty record when there was none. */
  body: Record<string, unknown>;
  /** What stands in the address in place of each {name} of the pattern. */
  params: Record<string, string>;
  /** The signed-in user; 0 when nobody is. */
  uid: number;
  /** Tells this visitor of the site from all others, signed in or not. */
  visitor: () => string;
}

export interface Reply {
  status?: number;
  body: object;
  /** Only the caller may read it: it is never stored. */
  isSecret?: boolean;
}
