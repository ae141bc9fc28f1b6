/*
 * Declares pages that are loaded on demand, so that importing this module doesn't execute their
 * code. At import time it just calls lazyPage with a short name and a loader; the module behind a
 * page is requested when its loader runs. The loaders hand over the whole module object and pick
 * no export from it, unlike the lazyPart loaders in root.tsx. The import paths are literals,
 * because a bundler can split off only what it finds statically. MeetingsPage isn't wrapped here
 * but passed on from the moments feature, whose module is therefore imported together with this
 * one.
 */
import { expectAuthConfig } from '#features/account/requestAuthConfig.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';

/**
 * expectAuthConfig is called inside the loader, so it runs when the sign-in page is loaded and not
 * when this module is imported. It comes before the import in the same synchronous step: if it
 * threw, the page's code wouldn't be requested. The explicit return is needed because a function
 * body in braces returns nothing by itself.
 */
export const LoginPage = lazyPage('login', () => {
  expectAuthConfig();
  return import('#features/account/signin/LoginPage.tsx');
});
/**
 * Like the two pages below, this one is loaded without a call of expectAuthConfig. Someone who
 * arrives here directly hasn't triggered that call through this module.
 */
export const MiniProgramAuthCallbackPage = lazyPage(
  'miniprogram-callback',
  () => import('#features/account/signin/MiniProgramAuthCallbackPage.tsx'),
);
export const CliOAuthPage = lazyPage(
  'cli-auth',
  () => import('#features/account/signin/CliOAuthPage.tsx'),
);
export const OAuthCallbackPage = lazyPage(
  'auth-callback',
  () => import('#features/account/signin/OAuthCallbackPage.tsx'),
);

export const RecordPage = lazyPage(
  'record',
  () => import('#features/recording/page/RecordPage.tsx'),
);
export const MicrophoneSettingsPage = lazyPage(
  'microphone-settings',
  () => import('#features/settings/MicrophoneSettingsPage.tsx'),
);
/**
 * The first argument is independent of the export's name: it is 'moment-detail' here,
 * 'profile-chat' for ChatThreadPage and 'share-recent' for RecentSharesPage. Renaming an export
 * therefore leaves it unchanged. No two pages in this module share a name, so give a new page a
 * distinct one.
 */
export const MeetingDetailRoute = lazyPage(
  'moment-detail',
  () => import('#features/moments/detail/MeetingDetailRoute.tsx'),
);
export const VoiceprintDetailPage = lazyPage(
  'voiceprint-detail',
  () => import('#features/settings/VoiceprintDetailPage.tsx'),
);

export const ChatThreadPage = lazyPage(
  'profile-chat',
  () => import('#features/assistant/chat/ChatThreadPage.tsx'),
);
export const AssistantSettingsPage = lazyPage(
  'assistant-settings',
  () => import('#features/assistant/settings/AssistantSettingsPage.tsx'),
);

export const ProjectsPage = lazyPage(
  'projects',
  () => import('#features/projects/pages/ProjectsPage.tsx'),
);
export const ProjectDetailPage = lazyPage(
  'project-detail',
  () => import('#features/projects/pages/ProjectDetailPage.tsx'),
);
export const ProjectInvitationPage = lazyPage(
  'project-invitation',
  () => import('#features/projects/pages/ProjectInvitationPage.tsx'),
);
export const ConnectorCallbackPage = lazyPage(
  'connector-callback',
  () => import('#features/projects/connectors/ConnectorCallbackPage.tsx'),
);
export const KnowledgePage = lazyPage(
  'knowledge',
  () => import('#features/projects/knowledge/KnowledgePage.tsx'),
);
export const EnterpriseKnowledgePage = lazyPage(
  'enterprise-knowledge',
  () => import('#features/projects/knowledge/EnterpriseKnowledgePage.tsx'),
);

export const ProfilePage = lazyPage('profile', () => import('#features/profile/ProfilePage.tsx'));
export const OnboardingNamePrompt = lazyPage(
  'onboarding',
  () => import('#features/onboarding/OnboardingNamePrompt.tsx'),
);

export const SuggestionsPage = lazyPage(
  'suggestions',
  () => import('#features/personal/suggestions/SuggestionsPage.tsx'),
);
export const AnnouncementsPage = lazyPage(
  'announcements',
  () => import('#features/personal/announcements/AnnouncementsPage.tsx'),
);
export const SchedulesPage = lazyPage(
  'schedules',
  () => import('#features/personal/schedules/SchedulesPage.tsx'),
);

export const ConferencesPage = lazyPage(
  'conferences',
  () => import('#features/conference/ConferencesPage.tsx'),
);
export const ConferenceDetailPage = lazyPage(
  'conference-detail',
  () => import('#features/conference/ConferenceDetailPage.tsx'),
);
export const ConferenceGuestPage = lazyPage(
  'conference-guest',
  () => import('#features/conference/ConferenceGuestPage.tsx'),
);
export const ConferenceSessionPage = lazyPage(
  'conference-session',
  () => import('#features/conference/ConferenceSessionPage.tsx'),
);
/**
 * The organizer pages have loaders of their own, so opening the list of conferences or one of
 * their sessions doesn't run them.
 */
export const MeetingGuidePage = lazyPage(
  'meeting-guide',
  () => import('#features/conference/organizer/MeetingGuidePage.tsx'),
);
export const OrganizerConferencesPage = lazyPage(
  'organizer-conferences',
  () => import('#features/conference/organizer/OrganizerConferencesPage.tsx'),
);
export const ManageConferencePage = lazyPage(
  'conference-manage',
  () => import('#features/conference/organizer/ManageConferencePage.tsx'),
);
export const ConferenceSessionEditPage = lazyPage(
  'conference-session-edit',
  () => import('#features/conference/organizer/ConferenceSessionEditPage.tsx'),
);
export const ConferenceBroadcastPage = lazyPage(
  'conference-broadcast',
  () => import('#features/conference/organizer/ConferenceBroadcastPage.tsx'),
);

export const SharePage = lazyPage('share', () => import('#features/sharing/SharePage.tsx'));
export const RecentSharesPage = lazyPage(
  'share-recent',
  () => import('#features/sharing/RecentSharesPage.tsx'),
);

export const GrowthPage = lazyPage('growth', () => import('#features/growth/GrowthPage.tsx'));
export const InvitationPage = lazyPage(
  'invitation',
  () => import('#features/growth/InvitationPage.tsx'),
);

export const SettingsPage = lazyPage(
  'settings',
  () => import('#features/settings/SettingsPage.tsx'),
);
export const FeedbackPage = lazyPage(
  'feedback',
  () => import('#features/site/feedback/FeedbackPage.tsx'),
);
export const InfoPage = lazyPage('info', () => import('#features/site/InfoPage.tsx'));
export const LegalPage = lazyPage('legal', () => import('#features/site/LegalPage.tsx'));
export const DownloadPage = lazyPage('download', () => import('#features/site/DownloadPage.tsx'));

/**
 * The modules of the demo pages, too, are requested only when their loaders run. Until then, such
 * a page costs a visitor no more than its entry here.
 */
export const Ui2StylePage = lazyPage('ui2-style', () => import('#demo/Ui2StylePage.tsx'));
export const ShareDemoPage = lazyPage('share-demo', () => import('#demo/ShareDemoPage.tsx'));
export const ComponentsDemoPage = lazyPage(
  'components-demo',
  () => import('#demo/ComponentsDemoPage.tsx'),
);
export const GrowthDemoPage = lazyPage('growth-demo', () => import('#demo/GrowthDemoPage.tsx'));

export { MeetingsPage } from '#features/moments/pages.ts';
