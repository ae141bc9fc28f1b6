import type { Api } from './core/api.ts';
import type { EventStreamRoute, ForeignPage, Route, SocketRoute } from './core/routeTypes.ts';
import type { Processor } from './moments/processor.ts';
import type { Store } from './store.ts';

/** What every controller is given. */
export interface ServiceContext extends Store {
  processor: Processor;
  api: Api;
}

/** The calls, event streams, websockets and pages of one kind of resource. */
export type Controller = (context: ServiceContext) => {
  calls: Route[];
  eventStreams?: EventStreamRoute[];
  streams?: SocketRoute[];
  pages?: ForeignPage[];
};
