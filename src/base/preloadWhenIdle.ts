import { untilIdle } from './whenIdle.ts';
import { withSoftTimeout } from './withSoftTimeout.ts';

/** After this time, the next part is loaded, too, because a request may get no response after a change of network. */
const patienceMs = 10_000;

let previous: Promise<unknown> = Promise.resolve();

/**
 * Loads code that the user may need later, once the browser is idle. One part is loaded after the other, because a
 * browser sends only six requests at a time to a server without HTTP/2. If all parts were loaded at once on a slow
 * network, the next request of the user would wait for them.
 */
export function preloadWhenIdle(load: () => Promise<unknown>): void {
  previous = previous
    .then(untilIdle)
    .then(() => withSoftTimeout(load(), patienceMs))
    .catch(() => {});
}
