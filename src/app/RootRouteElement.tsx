import { Outlet, useLocation } from 'react-router';
import { conferenceShellMode } from '#features/conference/shellMode.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { needsOnboarding } from '#features/account/user/needsOnboarding.ts';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { useKeptPlaces } from './keptPlaces.ts';
import { ReloadQuestion } from './ReloadQuestion.tsx';
import { useHeadingFocus, WindowTitle } from './pageChange.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useTopOfPage } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { SiteFilingFooter } from '#features/site/SiteFilingFooter.tsx';

const DesktopWechatLinks = lazyPart(
  'desktop-wechat-links',
  async () => (await import('./DesktopWechatLinks.tsx')).DesktopWechatLinks,
);

/** Whether the application frame surrounds the page. Until then the guards show what is missing. */
function useFramed(): boolean {
  const frame = useCurrentPage()?.frame;
  const { state } = useLocation();
  const signedIn = useAuthStore(({ authed }) => authed);
  const settled = useAuthStore(
    ({ bootstrapping, user }) => !bootstrapping && !needsOnboarding(user),
  );
  if (frame === 'conference') return conferenceShellMode(state, signedIn) === 'app';
  return frame === 'app' && signedIn && settled;
}

export function RootRouteElement() {
  useTopOfPage();
  useKeptPlaces();
  useHeadingFocus();
  return (
    <>
      <WindowTitle />
      {isDesktopHost() && <DesktopWechatLinks />}
      <ReloadQuestion />
      {useFramed() ? <ApplicationFrame /> : <Outlet />}
      <SiteFilingFooter />
    </>
  );
}
