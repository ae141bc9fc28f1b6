/*
 * Wraps the inline edit calls in `lazyApi`, behind a dynamic import.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const inlineEditsApi = lazyApi(() => import('./calls.ts'));
