import { createBrowserRouter } from 'react-router';
import { navigateThrough } from '#routing/navigation.ts';
import { routes } from './routes.tsx';

export const appRouter = navigateThrough(createBrowserRouter(routes));
