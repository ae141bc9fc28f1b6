/*
 * Builds the route table from the page lists of the features. Every page passes through routeOf,
 * which turns its path into a pattern and wraps its component in the guard it asks for. Pages with
 * the frame 'app' are placed under a common parent that requires sign-in and onboarding; the
 * others stand beside it. Redirects for addresses without a page are added at the same level. All
 * of it lies within two nested error elements, so that a failing page can be replaced without
 * losing the frame.
 */
import type { ReactElement } from 'react';
import {
  Navigate,
  Outlet,
  parsePath,
  useLocation,
  useParams,
  type RouteObject,
} from 'react-router';
import { demoPages } from '#demo/pages.ts';
import { accountPages } from '#features/account/pages.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { StartupErrorScreen } from '#features/account/session/StartupErrorScreen.tsx';
import { announcementPages } from '#features/announcements/pages.ts';
import { assistantPages } from '#features/assistant/pages.ts';
import { conferencePages } from '#features/conference/pages.ts';
import { feedbackPages } from '#features/feedback/pages.ts';
import { growthPages } from '#features/growth/pages.ts';
import { homePages } from '#features/home/pages.ts';
import { knowledgePages } from '#features/knowledge/pages.ts';
import { momentPages } from '#features/moments/pages.ts';
import { onboardingPages } from '#features/onboarding/pages.ts';
import { organizerPages } from '#features/organizer/pages.ts';
import { personalPages } from '#features/personal/pages.ts';
import { profilePages } from '#features/profilePage/pages.ts';
import { projectPages } from '#features/projectPages/pages.ts';
import { schedulePages } from '#features/schedules/pages.ts';
import { settingsPages } from '#features/settings/pages.ts';
import { sharePages } from '#features/sharePage/pages.ts';
import { sitePages } from '#features/site/pages.ts';
import { type Page, pathPattern } from '#routing/pages.ts';
import { appRoutes, toAppPath } from '#routing/paths.ts';
import { RequireEnterpriseKnowledge, RequireOnboarding, RequireSignIn } from './guards.tsx';
import { RootRouteElement } from './RootRouteElement.tsx';
import { MissingPage, RouteErrorElement } from './RouteErrorElement.tsx';

/**
 * Shown for an unknown address. The frame around the message depends on the session, so wait until the session is
 * known.
 */
function PageNotFound() {
  // During the start this shows StartupErrorScreen in place of the message, and the change of
  // bootstrapping renders it again.
  const bootstrapping = useAuthStore((state) => state.bootstrapping);
  return bootstrapping ? <StartupErrorScreen /> : <MissingPage />;
}

/**
 * A page missing from this list gets no route and ends at the pattern `*`. The demo addresses
 * below are derived from the list as well, so a new conference page is covered without further
 * changes.
 */
const pages: Page[] = [
  ...homePages,
  ...momentPages,
  ...assistantPages,
  ...projectPages,
  ...knowledgePages,
  ...profilePages,
  ...personalPages,
  ...announcementPages,
  ...schedulePages,
  ...growthPages,
  ...settingsPages,
  ...conferencePages,
  ...organizerPages,
  ...sharePages,
  ...accountPages,
  ...onboardingPages,
  ...sitePages,
  ...feedbackPages,
  ...demoPages,
];

const demoConference = '/meetings/vorlane-demo';

/**
 * The pattern `/meetings/vorlane-demo/*` alone isn't enough: routes such as `/meetings/:slug/schedule` are more
 * specific and would win.
 */
const demoAddresses = [
  ...pages
    .map(({ path }) => pathPattern(path))
    .filter((path) => path.startsWith('/meetings/:slug/'))
    .map((path) => path.replace('/meetings/:slug', demoConference)),
  `${demoConference}/*`,
];

/** Addresses without a page of their own, and the addresses to which they redirect. */
const redirects = {
  [`${appRoutes.universalLink}*`]: appRoutes.home,
  '/work/*': appRoutes.chat,
  '/assistant/*': appRoutes.chat,
  ...Object.fromEntries(demoAddresses.map((path) => [path, appRoutes.conferences])),
};

/**
 * parsePath splits the target into its parts, so that the query of the current address can be set
 * without touching the rest. That query replaces one in the target, even if it is empty. The hash
 * comes from the target, not from the current address. `replace` keeps the old address out of the
 * history, where the back button would only redirect again.
 */
function ScheduleRedirect() {
  const { slug = '' } = useParams();
  const { search, state } = useLocation();
  const schedule = parsePath(appRoutes.conferenceSchedule(slug));
  return <Navigate to={{ ...schedule, search }} state={state} replace />;
}

/**
 * Translates just the path; query, hash and state are kept, so that links into a page still work.
 * This relies on toAppPath leading out of `/v2/`, because otherwise the same route would match
 * again.
 */
function OldAddressRedirect() {
  const { pathname, search, hash, state } = useLocation();
  return <Navigate to={{ pathname: toAppPath(pathname), search, hash }} state={state} replace />;
}

/**
 * The order of the checks matters: a page that sets both signedIn and enterprise gets only
 * RequireSignIn. Pages with the frame 'app' needn't set signedIn, because their parent route
 * already requires it.
 */
function elementOf({ component: Component, signedIn, enterprise }: Page): ReactElement {
  if (signedIn)
    return (
      <RequireSignIn>
        <Component />
      </RequireSignIn>
    );
  if (enterprise)
    return (
      <RequireEnterpriseKnowledge>
        <Component />
      </RequireEnterpriseKnowledge>
    );
  return <Component />;
}

/**
 * The page itself is attached as the handle, so that code with access to the matched routes can
 * read its title or frame. The page for unknown addresses also calls this directly: despite its
 * frame 'app', it stays outside the parent with the guards and is shown without an account.
 */
const routeOf = (page: Page): RouteObject => ({
  path: pathPattern(page.path),
  element: elementOf(page),
  handle: page,
});

/** All routes of the client. Their order doesn't matter, because React Router chooses the most specific one. */
export const routes: RouteObject[] = [
  {
    element: <RootRouteElement />,
    errorElement: <RouteErrorElement />,
    children: [
      {
        // Shows the errors of a page within the frame.
        errorElement: <RouteErrorElement />,
        children: [
          {
            element: (
              <RequireSignIn>
                <RequireOnboarding>
                  <Outlet />
                </RequireOnboarding>
              </RequireSignIn>
            ),
            children: pages.filter(({ frame }) => frame === 'app').map(routeOf),
          },
          ...pages.filter(({ frame }) => frame !== 'app').map(routeOf),
          routeOf({
            path: '*',
            title: 'common.pageNotFound',
            component: PageNotFound,
            frame: 'app',
          }),
          ...Object.entries(redirects).map(([path, to]) => ({
            path,
            element: <Navigate to={to} replace />,
          })),
          { path: '/meetings/:slug/schedule', element: <ScheduleRedirect /> },
          { path: '/v2/*', element: <OldAddressRedirect /> },
        ],
      },
    ],
  },
];
