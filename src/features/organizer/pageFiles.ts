/** Apart from the list of pages, which the application starts with: most people hold no conferences. */
export const pageFiles = {
  'meeting-guide': () => import('./guide/MeetingGuidePage.tsx'),
  'organizer-conferences': () => import('./directory/OrganizerConferencesPage.tsx'),
  'conference-manage': () => import('./manage/ManageConferencePage.tsx'),
  'conference-session-edit': () => import('./manage/ConferenceSessionEditPage.tsx'),
  'conference-broadcast': () => import('./broadcastConsole/ConferenceBroadcastPage.tsx'),
};
