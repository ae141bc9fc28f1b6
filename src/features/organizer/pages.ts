/*
 * Describes the organizer pages to the router: their paths, titles, access and place in the
 * navigation. The page modules are imported dynamically, so loading this list doesn't load the
 * pages themselves.
 */
import type { Page } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * The path builders are called with placeholders such as ':slug' to get route patterns instead of
 * real addresses. Each id given to lazyPage and its import also appear as a pair in pageFiles.ts,
 * so a renamed or moved page has to change in both places. Every page except the meeting guide
 * sets signedIn. The parent of the broadcast page is the manage page, while the session editor's
 * parent is the conference itself.
 */
export const organizerPages: Page[] = [
  {
    path: appRoutes.meetingGuide,
    title: 'conference.guide.title',
    component: lazyPage('meeting-guide', () => import('./guide/MeetingGuidePage.tsx')),
  },
  {
    path: appRoutes.conferenceOrganizer,
    title: 'userMenu.conferences',
    component: lazyPage(
      'organizer-conferences',
      () => import('./directory/OrganizerConferencesPage.tsx'),
    ),
    frame: 'conference',
    parent: appRoutes.home,
    without: ['tabs'],
    signedIn: true,
    key: appRoutes.conferences,
    keywords: ['events'],
  },
  {
    path: appRoutes.conferenceManage(':slug'),
    title: 'conference.manage.editConference',
    component: lazyPage('conference-manage', () => import('./manage/ManageConferencePage.tsx')),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceSessionEdit(':slug', ':sessionId'),
    title: 'conference.manage.editSession',
    component: lazyPage(
      'conference-session-edit',
      () => import('./manage/ConferenceSessionEditPage.tsx'),
    ),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceRecord(':slug', ':sessionId'),
    title: 'conference.media.publisherTitle',
    component: lazyPage(
      'conference-broadcast',
      () => import('./broadcastConsole/ConferenceBroadcastPage.tsx'),
    ),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conferenceManage(':slug'),
    parentLabel: 'conference.navigation.management',
    parentInNewTab: true,
  },
];
