/** The pages for organizers. This list isn't loaded at startup, because most users never need it. */
export const pageFiles = {
  'meeting-guide': () => import('./guide/MeetingGuidePage.tsx'),
  'organizer-conferences': () => import('./directory/OrganizerConferencesPage.tsx'),
  'conference-manage': () => import('./manage/ManageConferencePage.tsx'),
  'conference-session-edit': () => import('./manage/ConferenceSessionEditPage.tsx'),
  'conference-broadcast': () => import('./broadcastConsole/ConferenceBroadcastPage.tsx'),
};
