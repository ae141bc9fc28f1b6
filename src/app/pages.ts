import { expectAuthConfig } from '#transport/api/core/requestAuthConfig.ts';
import { lazyPage } from './lazyPage.tsx';

export const LoginPage = lazyPage('login', () => {
  expectAuthConfig();
  return import('#transport/signin/LoginPage.tsx');
});
export const MiniProgramAuthCallbackPage = lazyPage(
  'miniprogram-callback',
  () => import('#transport/signin/MiniProgramAuthCallbackPage.tsx'),
);
export const CliOAuthPage = lazyPage(
  'cli-auth',
  () => import('#transport/signin/CliOAuthPage.tsx'),
);
export const OAuthCallbackPage = lazyPage(
  'auth-callback',
  () => import('#transport/signin/OAuthCallbackPage.tsx'),
);

export const RecordPage = lazyPage('record', () => import('#recording/page/RecordPage.tsx'));
export const MicrophoneSettingsPage = lazyPage(
  'microphone-settings',
  () => import('#recording/controls/MicrophoneSettingsPage.tsx'),
);
export const MeetingsPage = lazyPage(
  'timeline',
  () => import('#moments/timeline/MeetingsPage.tsx'),
);
export const MeetingDetailRoute = lazyPage(
  'moment-detail',
  () => import('#moments/detail/MeetingDetailRoute.tsx'),
);
export const VoiceprintDetailPage = lazyPage(
  'voiceprint-detail',
  () => import('#speakers/VoiceprintDetailPage.tsx'),
);

export const ChatThreadPage = lazyPage(
  'profile-chat',
  () => import('#assistant/chat/ChatThreadPage.tsx'),
);
export const AssistantSettingsPage = lazyPage(
  'assistant-settings',
  () => import('#assistant/settings/AssistantSettingsPage.tsx'),
);

export const ProjectsPage = lazyPage('projects', () => import('#projects/pages/ProjectsPage.tsx'));
export const ProjectDetailPage = lazyPage(
  'project-detail',
  () => import('#projects/pages/ProjectDetailPage.tsx'),
);
export const ProjectInvitationPage = lazyPage(
  'project-invitation',
  () => import('#projects/pages/ProjectInvitationPage.tsx'),
);
export const ConnectorCallbackPage = lazyPage(
  'connector-callback',
  () => import('#projects/connectors/ConnectorCallbackPage.tsx'),
);
export const KnowledgePage = lazyPage(
  'knowledge',
  () => import('#projects/knowledge/KnowledgePage.tsx'),
);
export const EnterpriseKnowledgePage = lazyPage(
  'enterprise-knowledge',
  () => import('#projects/knowledge/EnterpriseKnowledgePage.tsx'),
);

export const ProfilePage = lazyPage('profile', () => import('#profile/ProfilePage.tsx'));
export const OnboardingNamePrompt = lazyPage(
  'onboarding',
  () => import('#profile/OnboardingNamePrompt.tsx'),
);

export const SuggestionsPage = lazyPage(
  'suggestions',
  () => import('#personal/SuggestionsPage.tsx'),
);
export const AnnouncementsPage = lazyPage(
  'announcements',
  () => import('#personal/AnnouncementsPage.tsx'),
);
export const SchedulesPage = lazyPage('schedules', () => import('#personal/SchedulesPage.tsx'));

export const ConferencesPage = lazyPage(
  'conferences',
  () => import('#conference/ConferencesPage.tsx'),
);
export const ConferenceDetailPage = lazyPage(
  'conference-detail',
  () => import('#conference/ConferenceDetailPage.tsx'),
);
export const ConferenceGuestPage = lazyPage(
  'conference-guest',
  () => import('#conference/ConferenceGuestPage.tsx'),
);
export const ConferenceSessionPage = lazyPage(
  'conference-session',
  () => import('#conference/ConferenceSessionPage.tsx'),
);
export const MeetingGuidePage = lazyPage(
  'meeting-guide',
  () => import('#conference/organizer/MeetingGuidePage.tsx'),
);
export const OrganizerConferencesPage = lazyPage(
  'organizer-conferences',
  () => import('#conference/organizer/OrganizerConferencesPage.tsx'),
);
export const ManageConferencePage = lazyPage(
  'conference-manage',
  () => import('#conference/organizer/ManageConferencePage.tsx'),
);
export const ConferenceSessionEditPage = lazyPage(
  'conference-session-edit',
  () => import('#conference/organizer/ConferenceSessionEditPage.tsx'),
);
export const ConferenceBroadcastPage = lazyPage(
  'conference-broadcast',
  () => import('#conference/organizer/ConferenceBroadcastPage.tsx'),
);

export const SharePage = lazyPage('share', () => import('#sharing/SharePage.tsx'));
export const RecentSharesPage = lazyPage(
  'share-recent',
  () => import('#sharing/RecentSharesPage.tsx'),
);

export const GrowthPage = lazyPage('growth', () => import('#growth/GrowthPage.tsx'));
export const InvitationPage = lazyPage('invitation', () => import('#growth/InvitationPage.tsx'));

export const SettingsPage = lazyPage('settings', () => import('#pages/settings/SettingsPage.tsx'));
export const FeedbackPage = lazyPage('feedback', () => import('#pages/FeedbackPage.tsx'));
export const InfoPage = lazyPage('info', () => import('#pages/InfoPage.tsx'));
export const LegalPage = lazyPage('legal', () => import('#pages/LegalPage.tsx'));
export const DownloadPage = lazyPage('download', () => import('#pages/DownloadPage.tsx'));

export const Ui2StylePage = lazyPage('ui2-style', () => import('#demo/Ui2StylePage.tsx'));
export const ShareDemoPage = lazyPage('share-demo', () => import('#demo/ShareDemoPage.tsx'));
export const ComponentsDemoPage = lazyPage(
  'components-demo',
  () => import('#demo/ComponentsDemoPage.tsx'),
);
export const GrowthDemoPage = lazyPage('growth-demo', () => import('#demo/GrowthDemoPage.tsx'));
