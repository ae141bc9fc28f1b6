/**
 * The files of the pages for organizers. They are not part of the list of pages that is loaded at startup, because most
 * users never open them.
 */
export const pageFiles = {
  'meeting-guide': () => import('./guide/MeetingGuidePage.tsx'),
  'organizer-conferences': () => import('./directory/OrganizerConferencesPage.tsx'),
  'conference-manage': () => import('./manage/ManageConferencePage.tsx'),
  'conference-session-edit': () => import('./manage/ConferenceSessionEditPage.tsx'),
  'conference-broadcast': () => import('./broadcastConsole/ConferenceBroadcastPage.tsx'),
};
