import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

export const conferencePages: Page[] = [
  {
    path: appRoutes.meetingGuide,
    title: 'conference.guide.title',
    unbuilt: true,
    component: lazyPage('meeting-guide', () => import('./organizer/MeetingGuidePage.tsx')),
  },
  {
    path: appRoutes.conferences,
    title: 'conference.listTitle',
    component: lazyPage('conferences', () => import('./directory/ConferencesPage.tsx')),
    frame: 'conference',
    key: appRoutes.conferences,
  },
  {
    path: appRoutes.conference(':slug'),
    title: 'conference.conferenceInfo',
    component: lazyPage('conference-detail', () => import('./detail/ConferenceDetailPage.tsx')),
    frame: 'conference',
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
  {
    path: appRoutes.conferenceOrganizer,
    title: 'conference.manage.workspaceTitle',
    unbuilt: true,
    component: lazyPage(
      'organizer-conferences',
      () => import('./organizer/OrganizerConferencesPage.tsx'),
    ),
    frame: 'conference',
    signedIn: true,
    key: appRoutes.conferences,
  },
  {
    path: appRoutes.conferenceManage(':slug'),
    title: 'conference.manage.editConference',
    unbuilt: true,
    component: lazyPage('conference-manage', () => import('./organizer/ManageConferencePage.tsx')),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceSessionEdit(':slug', ':sessionId'),
    title: 'conference.manage.editSession',
    unbuilt: true,
    component: lazyPage(
      'conference-session-edit',
      () => import('./organizer/ConferenceSessionEditPage.tsx'),
    ),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceRecord(':slug', ':sessionId'),
    title: 'conference.media.publisherTitle',
    unbuilt: true,
    component: lazyPage(
      'conference-broadcast',
      () => import('./organizer/ConferenceBroadcastPage.tsx'),
    ),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conferenceManage(':slug'),
    parentLabel: 'conference.navigation.management',
    parentInNewTab: true,
  },
];
