/*
 * Lays out what surrounds every route: window title, reload question, footer, and the page either
 * inside the application frame or bare. The choice follows from the page's declared frame and the
 * state of the session, and is made anew when either changes. A bare page gets its own recording
 * controls once the microphone has been in use.
 */
import { Outlet, useLocation } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { needsOnboarding } from '#features/account/user/needsOnboarding.ts';
import { isConferenceInFrame } from '#features/conference/conferenceFrame.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { SiteFilingFooter } from '#features/site/SiteFilingFooter.tsx';
import { isDesktopHost } from '#hosts/facts.ts';
import { useScrollToTop } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { useScrollRestoration } from './keptPlaces.ts';
import { ReloadQuestion } from './ReloadQuestion.ts';
import { WindowTitle } from './WindowTitle.tsx';

const DesktopWechatLinks = lazyPart(
  'desktop-wechat-links',
  async () =>
    (await import('#features/account/signin/handoff/useDesktopWechatLinks.ts')).DesktopWechatLinks,
);

/**
 * Loaded on demand, so bare pages don't fetch the recording controls until something is recorded.
 */
const UnframedRecording = lazyPart(
  'unframed-recording',
  async () => (await import('./UnframedRecording.tsx')).UnframedRecording,
);

/** Renders a page without the frame. The recording controls stay after the recording, to show how it ended. */
function UnframedPage() {
  const isRecorded = useMicrophoneUse(({ busy }) => busy);
  const wasRecorded = useWasTrue(isRecorded);
  return (
    <>
      <Outlet />
      {wasRecorded && <UnframedRecording />}
    </>
  );
}

/** Whether the application frame surrounds the page. The frame appears only after sign-in and onboarding. */
function useHasFrame(): boolean {
  const frame = useCurrentPage()?.frame;
  const { state } = useLocation();
  const signedIn = useAuthStore(({ authed }) => authed);
  // False while the session is still starting, so a restored user who may yet need onboarding
  // doesn't see the frame too early.
  const isSignInSettled = useAuthStore(
    ({ bootstrapping, user }) => !bootstrapping && !needsOnboarding(user),
  );
  // Conference pages decide by the location's state and the sign-in alone, without waiting for the
  // session to settle.
  if (frame === 'conference') return isConferenceInFrame(state, signedIn);
  return frame === 'app' && signedIn && isSignInSettled;
}

export function RootRouteElement() {
  useScrollToTop();
  useScrollRestoration();
  // useHasFrame is called within the JSX, but on every render and never behind a condition, as
  // hooks require.
  return (
    <>
      <WindowTitle />
      {isDesktopHost() && <DesktopWechatLinks />}
      <ReloadQuestion />
      {useHasFrame() ? <ApplicationFrame /> : <UnframedPage />}
      <SiteFilingFooter />
    </>
  );
}
