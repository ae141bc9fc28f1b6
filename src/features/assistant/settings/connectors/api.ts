/*
 * Loads the connector calls through a dynamic import, when they are needed.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const connectorApi = lazyApi(() => import('./calls.ts'));
