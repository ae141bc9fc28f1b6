import type { WebSocket } from 'ws';
import type { Processor } from '../moments/processor.ts';
import type { Store } from '../store.ts';
import type { Asked, Caller, Reply } from './asked.ts';

export type Call = [
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  caller: Caller,
  answer: (asked: Asked) => Reply | Promise<Reply>,
];

export type Stream = [
  path: string,
  subprotocol: string,
  caller: Caller,
  follow: (socket: WebSocket, asked: Asked) => void,
];

/** A call whose answer is a row of events. Who repeats it is not given the first answer again. */
export type EventStream = [
  method: 'POST',
  path: string,
  caller: Caller,
  follow: (asked: Asked) => AsyncIterable<object>,
];

/** A page of another site, for which the service stands in. It gives its HTML. */
type ForeignPage = [path: string, draw: (asked: Asked) => string];

/** What every family of resources stands on. */
export interface Ground extends Store {
  processor: Processor;
}

/** The calls, event streams, websockets and pages of one family of resources. */
export type Family = (ground: Ground) => {
  calls: Call[];
  eventStreams?: EventStream[];
  streams?: Stream[];
  pages?: ForeignPage[];
};
