import { appRoutes } from '#routing/paths.ts';
import type { Page } from '#routing/pages.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';
import type { pageFiles } from './pageFiles.ts';

const organizerPage = (name: keyof typeof pageFiles) =>
  lazyPage(name, async () => (await import('./pageFiles.ts')).pageFiles[name]());

export const organizerPages: Page[] = [
  {
    path: appRoutes.meetingGuide,
    title: 'conference.guide.title',
    component: organizerPage('meeting-guide'),
  },
  {
    path: appRoutes.conferenceOrganizer,
    title: 'userMenu.conferences',
    component: organizerPage('organizer-conferences'),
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
    component: organizerPage('conference-manage'),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceSessionEdit(':slug', ':sessionId'),
    title: 'conference.manage.editSession',
    component: organizerPage('conference-session-edit'),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conference(':slug'),
  },
  {
    path: appRoutes.conferenceRecord(':slug', ':sessionId'),
    title: 'conference.media.publisherTitle',
    component: organizerPage('conference-broadcast'),
    frame: 'conference',
    signedIn: true,
    parent: appRoutes.conferenceManage(':slug'),
    parentLabel: 'conference.navigation.management',
    parentInNewTab: true,
  },
];
