import { pathParams } from './pages.ts';
import { appRoutes } from './paths.ts';

/** Returns the id of the moment that the timeline or the moment page shows. */
export function momentInView(path: string, search: string): number | undefined {
  const id =
    path === appRoutes.timeline
      ? new URLSearchParams(search).get('id')
      : pathParams(appRoutes.moment(':id'), path)?.id;
  return Number(id) > 0 ? Number(id) : undefined;
}
