/*
 * Declares the conference pages for the router, with a path, a title key, a frame and a lazily
 * imported component for each. The parents form a chain from a session or guest to its conference,
 * then to the list and to the home page.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * The list and the detail page share one key, while the guest and session pages set none. A parent
 * path must use the same parameter names as the route it points to.
 */
export const conferencePages: Page[] = [
  {
    path: appRoutes.conferences,
    title: 'conference.listTitle',
    component: lazyPage('conferences', () => import('./directory/ConferencesPage.tsx')),
    frame: 'conference',
    parent: appRoutes.home,
    without: ['tabs'],
    key: appRoutes.conferences,
    keywords: ['events'],
  },
  {
    path: appRoutes.conference(':slug'),
    title: 'conference.conferenceInfo',
    component: lazyPage('conference-detail', () => import('./detail/ConferenceDetailPage.tsx')),
    frame: 'conference',
    parent: appRoutes.conferences,
    key: appRoutes.conferences,
  },
  {
    path: appRoutes.conferenceGuest(':slug', ':guestName'),
    title: 'conference.speakers',
    component: lazyPage('conference-guest', () => import('./guests/ConferenceGuestPage.tsx')),
    frame: 'conference',
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceSession(':slug', ':sessionId'),
    title: 'conference.minutesReady',
    component: lazyPage('conference-session', () => import('./session/ConferenceSessionPage.tsx')),
    frame: 'conference',
    parent: appRoutes.conference(':slug'),
    parentLabel: 'conference.navigation.home',
  },
];
