/*
 * Creates the client's router on first import and gives the transport layer patternAt for looking
 * up the pattern of an address.
 */
import { createBrowserRouter } from 'react-router';
import { navigateThrough } from '#routing/navigation.ts';
import { patternAt } from '#routing/pages.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { routes } from './routes.tsx';

export const appRouter = navigateThrough(createBrowserRouter(routes));
registerAppCallbacks({ patternAt });
