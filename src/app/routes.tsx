import type { ReactElement } from 'react';
import { Navigate, Outlet, useLocation, type RouteObject } from 'react-router';
import { isNativeShell } from '#hosts/facts.ts';
import {
  ConferenceMomentRedirect,
  ConferenceScheduleRedirect,
  RequireEnterpriseKnowledge,
  RequireOnboarding,
  RequireSignIn,
} from './guards.tsx';
import * as pages from './pages.ts';
import { appRoutes, settingsSections, toAppPath } from '#routing/paths.ts';
import { RootRouteElement, type RouteHandle } from './RootRouteElement.tsx';
import { RouteErrorElement } from './RouteErrorElement.tsx';

const conference: RouteHandle = { shell: 'conference' };
const signedIn = (page: ReactElement) => <RequireSignIn>{page}</RequireSignIn>;
const redirectTo = (path: string) => <Navigate to={path} replace />;

function OldAddressRedirect() {
  const { pathname, search, hash, state } = useLocation();
  return <Navigate to={{ pathname: toAppPath(pathname), search, hash }} state={state} replace />;
}

/** The pages of the application frame. */
const framedRoutes: RouteObject[] = [
  { index: true, element: <pages.RecordPage /> },
  { path: '/timeline', element: <pages.MeetingsPage /> },
  { path: '/moments/:id', element: <pages.MeetingDetailRoute /> },
  { path: '/chat/:sessionId?', element: <pages.ChatThreadPage /> },
  { path: '/chat/settings/:section?', element: <pages.AssistantSettingsPage /> },
  { path: '/projects', element: <pages.ProjectsPage /> },
  { path: '/projects/:projectId/threads/:sessionId?', element: <pages.ChatThreadPage /> },
  { path: '/projects/:projectId/:tab?', element: <pages.ProjectDetailPage /> },
  { path: '/project-invitations/:token', element: <pages.ProjectInvitationPage /> },
  { path: '/profile', element: <pages.ProfilePage /> },
  { path: '/suggestions', element: <pages.SuggestionsPage /> },
  { path: '/announcements', element: <pages.AnnouncementsPage /> },
  {
    path: '/settings',
    element: <pages.SettingsPage />,
    children: settingsSections.map(({ path }) => ({ path, element: null })),
  },
  { path: '/settings/microphone', element: <pages.MicrophoneSettingsPage /> },
  { path: '/settings/voiceprint', element: <pages.VoiceprintDetailPage /> },
  { path: '/growth', element: <pages.GrowthPage /> },
  { path: '/growth/invite', element: <pages.InvitationPage /> },
  { path: '/knowledge', element: <pages.KnowledgePage /> },
  { path: '/schedules', element: <pages.SchedulesPage /> },
  ...['/work/*', '/assistant/*'].map((path) => ({ path, element: redirectTo(appRoutes.chat) })),
  {
    path: '/enterprise/knowledge',
    element: (
      <RequireEnterpriseKnowledge>
        <pages.EnterpriseKnowledgePage />
      </RequireEnterpriseKnowledge>
    ),
  },
];

const conferenceRoutes: RouteObject[] = [
  { path: '/meetings', element: <pages.ConferencesPage /> },
  { path: '/meetings/:slug/guests/:guestName', element: <pages.ConferenceGuestPage /> },
  { path: '/meetings/manage', element: signedIn(<pages.OrganizerConferencesPage />) },
  { path: '/meetings/vorlane-demo/*', element: redirectTo(appRoutes.conferences) },
  {
    path: '/meetings/:slug',
    element: (
      <ConferenceMomentRedirect>
        <pages.ConferenceDetailPage />
      </ConferenceMomentRedirect>
    ),
  },
  { path: '/meetings/:slug/schedule', element: <ConferenceScheduleRedirect /> },
  { path: '/meetings/:slug/sessions/:sessionId', element: <pages.ConferenceSessionPage /> },
  { path: '/meetings/:slug/manage', element: signedIn(<pages.ManageConferencePage />) },
  {
    path: '/meetings/:slug/manage/sessions/:sessionId/live',
    element: signedIn(<pages.ConferenceBroadcastPage />),
  },
  {
    path: '/meetings/:slug/manage/sessions/:sessionId',
    element: signedIn(<pages.ConferenceSessionEditPage />),
  },
].map((route) => ({ ...route, handle: conference }));

/** Every page of the client. The most specific path wins, whatever the order. */
export const routes: RouteObject[] = [
  {
    element: <RootRouteElement />,
    errorElement: <RouteErrorElement />,
    children: [
      { path: '*', element: <RouteErrorElement notFound /> },
      { path: '/v2/*', element: <OldAddressRedirect /> },
      { path: `${appRoutes.universalLink}*`, element: redirectTo(appRoutes.home) },
      { path: '/auth/miniprogram', element: <pages.MiniProgramAuthCallbackPage /> },
      { path: '/auth/cli', element: <pages.CliOAuthPage /> },
      { path: '/auth/callback', element: <pages.OAuthCallbackPage /> },
      { path: '/login', element: <pages.LoginPage /> },
      { path: '/invite', element: <pages.LoginPage /> },
      { path: '/feedback', element: signedIn(<pages.FeedbackPage />) },
      { path: '/onboarding', element: signedIn(<pages.OnboardingNamePrompt />) },
      {
        path: '/connectors/:provider/callback',
        element: signedIn(<pages.ConnectorCallbackPage />),
      },
      { path: '/share/demo', element: <pages.ShareDemoPage /> },
      { path: '/share/recent', element: <pages.RecentSharesPage /> },
      { path: '/share/:token', element: <pages.SharePage /> },
      { path: '/info', element: <pages.InfoPage /> },
      { path: '/privacy', element: <pages.LegalPage kind="privacy" /> },
      { path: '/terms', element: <pages.LegalPage kind="terms" /> },
      {
        path: '/download',
        element: isNativeShell() ? redirectTo(appRoutes.home) : <pages.DownloadPage />,
      },
      { path: '/meetings/guide', element: <pages.MeetingGuidePage /> },
      ...conferenceRoutes,
      { path: '/style', element: <pages.Ui2StylePage /> },
      { path: '/demo/components', element: <pages.ComponentsDemoPage /> },
      { path: '/growthdemo', element: <pages.GrowthDemoPage /> },
      {
        path: '/',
        element: signedIn(
          <RequireOnboarding>
            <Outlet />
          </RequireOnboarding>,
        ),
        handle: { shell: 'app' } satisfies RouteHandle,
        children: framedRoutes,
      },
    ],
  },
];
