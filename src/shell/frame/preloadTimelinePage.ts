import { preloadPage } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';

/** Fetches the timeline while the user is still on the way to it. */
export const preloadTimelinePage = (): void => void preloadPage(appRoutes.timeline);
