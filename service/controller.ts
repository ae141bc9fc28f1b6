import type { Api } from './core/api.ts';
import type { EventStreamRoute, ForeignPage, Route, SocketRoute } from './core/routeTypes.ts';
import type { Processor } from './moments/processor.ts';
import type { Store } from './store.ts';

/** What each controller can use: the stored data, the processor of moments, and the API. */
export interface ServiceContext extends Store {
  processor: Processor;
  api: Api;
}

/** Returns the API calls, event streams, websockets and pages for one kind of resource. */
export type Controller = (context: ServiceContext) => {
  calls: Route[];
  eventStreams?: EventStreamRoute[];
  streams?: SocketRoute[];
  pages?: ForeignPage[];
};
