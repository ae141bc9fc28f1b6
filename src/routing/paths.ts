/**
 * Holds the addresses of the pages in one table, from which `settingsSections` takes its paths
 * too. Functions in the table serve two purposes: with real values they build links, and with
 * placeholders such as `:id` they give route patterns, whose encoded colon `pathPattern` decodes
 * again. The two functions at the end work on finished paths. `isWithin` adds a slash to both
 * sides before it compares, so `/chats` is not within `/chat`, and `toAppPath` rewrites paths with
 * the old prefix.
 */
const encoded = encodeURIComponent;

/** The paths of all pages. If a path contains an id, a function builds the path. */
export const appRoutes = {
  home: '/',
  record: '/',
  login: '/login',
  register: '/login?method=register',
  invite: '/invite',
  feedback: '/feedback',
  cliAuth: '/auth/cli',
  authCallback: '/auth/callback',
  miniProgramAuthCallback: '/auth/miniprogram',
  universalLink: '/app/',
  timeline: '/timeline',
  chat: '/chat',
  // The message is trimmed first. If nothing remains, the empty string ends the `&&` and the
  // address has no query: `' why? '` gives `?message=why%3F`, while `' '` gives just the path.
  chatThread(threadId: string, message = '') {
    const question = message.trim();
    return `/chat/${encoded(threadId)}${question && `?message=${encoded(question)}`}`;
  },
  projectThreads: (projectId: string) => `/projects/${encoded(projectId)}/threads`,
  projectThread: (projectId: string, threadId: string) =>
    `/projects/${encoded(projectId)}/threads/${encoded(threadId)}`,
  assistantSettings: '/chat/settings',
  // The section is inserted unencoded, so a slash in it would start a further path segment.
  assistantSettingsSection: (section: string) => `/chat/settings/${section}`,
  projects: '/projects',
  // An empty `tab` counts as none and leaves no slash at the end. The tab is inserted as given,
  // while the project id is encoded.
  project: (projectId: string, tab?: string) =>
    `/projects/${encoded(projectId)}${tab ? `/${tab}` : ''}`,
  projectInvitation: (token: string) => `/project-invitations/${encoded(token)}`,
  moment: (id: number | string) => `/moments/${id}`,
  info: '/info',
  privacy: '/privacy',
  terms: '/terms',
  download: '/download',
  conferences: '/meetings',
  meetingGuide: '/meetings/guide',
  conferenceGuest: (slug: string, guestName: string) =>
    `/meetings/${encoded(slug)}/guests/${encoded(guestName)}`,
  conferenceOrganizer: '/meetings/manage',
  // The slug goes in as it is, so a placeholder like `:slug` keeps its colon here, whereas
  // `conferenceGuest` encodes it.
  conference: (slug: string) => `/meetings/${slug}`,
  conferenceSchedule: (slug: string) => `/meetings/${slug}#schedule`,
  conferenceSession: (slug: string, sessionId: number | string) =>
    `/meetings/${slug}/sessions/${sessionId}`,
  // Only the broadcast is encoded, because it is a query value, where `&` or `#` would end it
  // early.
  conferenceSessionBroadcast: (
    slug: string,
    sessionId: number | string,
    broadcast: number | string,
  ) => `/meetings/${slug}/sessions/${sessionId}?broadcast=${encoded(broadcast)}`,
  conferenceManage: (slug: string) => `/meetings/${slug}/manage`,
  conferenceSessionEdit: (slug: string, sessionId: number | string) =>
    `/meetings/${slug}/manage/sessions/${sessionId}`,
  // Each flag adds its parameter only when it is true, and `resume` comes first. With `resume`
  // false and `newBroadcast` true, the filter drops the `false` and leaves `?new_broadcast=1`.
  // With both false, the path has no question mark.
  conferenceRecord(slug: string, sessionId: number | string, resume = false, newBroadcast = false) {
    const query = [resume && 'resume=1', newBroadcast && 'new_broadcast=1'].filter(Boolean);
    const path = `/meetings/${encoded(slug)}/manage/sessions/${encoded(sessionId)}/live`;
    return query.length > 0 ? `${path}?${query.join('&')}` : path;
  },
  share: (token: string) => `/share/${token}`,
  shareDemo: '/share/demo',
  shareRecent: '/share/recent',
  profile: '/profile',
  onboarding: '/onboarding',
  suggestions: '/suggestions',
  announcements: '/announcements',
  settings: '/settings',
  settingsAccount: '/settings/account',
  settingsAppearance: '/settings/appearance',
  settingsRecording: '/settings/recording',
  voiceprintCreate: '/settings/recording?voiceprint=new',
  settingsNotifications: '/settings/notifications',
  settingsAbout: '/settings/about',
  microphoneSettings: '/settings/microphone',
  voiceprintDetail: '/settings/voiceprint',
  voiceprint: (featureId: string) => `/settings/voiceprint?feature=${encoded(featureId)}`,
  growth: '/growth',
  growthInvite: '/growth/invite',
  knowledge: '/knowledge',
  schedules: '/schedules',
  enterpriseKnowledge: '/enterprise/knowledge',
  style: '/style',
  componentsDemo: '/demo/components',
  summaryCardsDemo: '/demo/summary-cards',
  onboardingDemo: '/demo/onboarding',
  personaDemo: '/demo/persona',
  growthDemo: '/growthdemo',
  natureGrowthDemo: '/growthdemo/nature',
} as const;

/** The sections of the settings, in the order of the menu. */
export const settingsSections = [
  {
    id: 'account',
    path: appRoutes.settingsAccount,
    titleKey: 'settings.accountSecurity',
    keywords: ['account', 'password', 'email', 'phone'],
  },
  {
    id: 'appearance',
    path: appRoutes.settingsAppearance,
    titleKey: 'settings.appearanceLanguage',
    keywords: ['appearance', 'language', 'theme'],
  },
  {
    id: 'recording',
    path: appRoutes.settingsRecording,
    titleKey: 'settings.recordingRecognition',
    keywords: ['recording', 'microphone', 'voiceprint'],
  },
  {
    id: 'devices',
    path: appRoutes.settingsNotifications,
    titleKey: 'settings.notificationsDevices',
    keywords: ['notifications', 'devices'],
  },
  {
    id: 'about',
    path: appRoutes.settingsAbout,
    titleKey: 'settings.about',
    keywords: ['about', 'version', 'updates'],
  },
] as const;

/** Whether a path leads to the page itself, or to a page below it. */
export const isWithin = (path: string, page: string): boolean => `${path}/`.startsWith(`${page}/`);

/** Removes the prefix "/v2" of an earlier version of the application. The result always stays on this site. */
export function toAppPath(path: string): string {
  // The lookahead demands a slash, `?`, `#` or the end after `/v2`, so `/v2x` doesn't match. The
  // last part takes every slash and backslash that follows. If one were left, the slash added
  // below would make a `//` or `/\` at the start, which browsers read as the beginning of a host
  // name.
  const old = /^\/v2(?=[/?#]|$)[/\\]*/.exec(path);
  // For `/v2/timeline?x=1` the match is `/v2/`, 4 characters long, and the rest gets a new slash:
  // `/timeline?x=1`. For `/v2` alone nothing remains and the result is `/`.
  return old ? `/${path.slice(old[0].length)}` : path;
}
