import { MeetingsPage } from '#features/moments/pages.ts';

/** Fetches the timeline while the user is still on the way to it. */
export const preloadTimelinePage = (): void => void MeetingsPage.preload().catch(() => undefined);
