import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Outlet, useLocation } from 'react-router';
import { holdReloads } from '#base/chunkReload.ts';
import { conferenceShellMode } from '#features/conference/shellMode.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { needsOnboarding } from '#features/account/user/needsOnboarding.ts';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { useScrollRestoration } from './keptPlaces.ts';
import { useHeadingFocus } from './keptFocus.ts';
import { WindowTitle } from './WindowTitle.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useCurrentPath, useScrollToTop } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { SiteFilingFooter } from '#features/site/SiteFilingFooter.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { hasTypedWords } from '#ui/environment/typedWords.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Asks the user before an automatic reload that would delete typed text. */
function ReloadQuestion() {
  const { t } = useTranslation();
  const showToast = useToast();
  const path = useCurrentPath();
  const allow = useRef<() => void>(undefined);

  const ask = useEffectEvent((resolve: () => void) => {
    const isAsked = allow.current !== undefined;
    allow.current = resolve;
    if (isAsked) return;
    showToast(t('errors.reloadForUpdate'), 'warning', {
      persistent: true,
      action: { label: t('errors.crashReload'), onClick: () => allow.current?.() },
      onClose: () => (allow.current = undefined),
    });
  });
  useEffect(() => {
    const untilFree = () => new Promise<void>((resolve) => ask(resolve));
    return holdReloads({ isNeeded: hasTypedWords, untilFree });
  }, []);
  // Allow a pending reload if the user has left the page with the typed text.
  useEffect(() => {
    if (!hasTypedWords()) allow.current?.();
  }, [path]);
  return null;
}

const DesktopWechatLinks = lazyPart(
  'desktop-wechat-links',
  async () =>
    (await import('#features/account/signin/handoff/useDesktopWechatLinks.ts')).DesktopWechatLinks,
);

const UnframedRecording = lazyPart(
  'unframed-recording',
  async () => (await import('./UnframedRecording.tsx')).UnframedRecording,
);

/** Renders a page without the frame. The recording controls stay after the recording, to show how it ended. */
function UnframedPage() {
  const isRecorded = useMicrophoneUse(({ busy }) => busy);
  const [wasRecorded, setWasRecorded] = useState(false);
  if (isRecorded && !wasRecorded) setWasRecorded(true);
  return (
    <>
      <Outlet />
      {wasRecorded && <UnframedRecording />}
    </>
  );
}

/** Whether the application frame surrounds the page. The frame appears only after sign-in and onboarding. */
function useFramed(): boolean {
  const frame = useCurrentPage()?.frame;
  const { state } = useLocation();
  const signedIn = useAuthStore(({ authed }) => authed);
  const isSignInSettled = useAuthStore(
    ({ bootstrapping, user }) => !bootstrapping && !needsOnboarding(user),
  );
  if (frame === 'conference') return conferenceShellMode(state, signedIn) === 'app';
  return frame === 'app' && signedIn && isSignInSettled;
}

export function RootRouteElement() {
  useScrollToTop();
  useScrollRestoration();
  useHeadingFocus();
  return (
    <>
      <WindowTitle />
      {isDesktopHost() && <DesktopWechatLinks />}
      <ReloadQuestion />
      {useFramed() ? <ApplicationFrame /> : <UnframedPage />}
      <SiteFilingFooter />
    </>
  );
}
