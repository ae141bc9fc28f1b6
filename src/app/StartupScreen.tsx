/*
 * Holds back the application in native shells until the intro has finished, and uses that time to
 * load the user's data. Elsewhere the children render at once.
 */
import { lazy, Suspense, useEffect, useState, type ReactNode } from 'react';
import { isNativeShell } from '#hosts/facts.ts';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';

const StartupIntro = lazy(async () => {
  // React's lazy expects a default export, so the named one is wrapped in that form.
  const { StartupIntro: Intro } = await loadWithChunkReload(
    'startup-intro',
    () => import('#ui/startupIntro.tsx'),
  );
  return { default: Intro };
});

/** Fetches while the intro still plays. What fails now, the pages ask for again. */
function preloadUserData(): void {
  const preloads = [
    import('#features/moments/momentStore.ts').then(({ useMomentStore }) =>
      useMomentStore.getState().loadMoments(),
    ),
    import('#features/speakers/voiceprints/store.ts').then(({ useVoiceprintStore }) =>
      useVoiceprintStore.getState().load(),
    ),
    useAuthStore.getState().loadOnboarding(),
  ];
  // Waits for all outcomes without rejecting, so one failed preload neither stops the others nor
  // surfaces as an unhandled rejection.
  void Promise.allSettled(preloads);
}

/** Puts the brand intro in front of everything in the native shells. */
export function StartupScreen({ children }: { children: ReactNode }) {
  const [introducing, setIntroducing] = useState(isNativeShell);
  const { authed, bootstrapping } = useAuthStore();
  useEffect(() => {
    // Sign-in may be confirmed only after the intro has begun, so the effect runs again when
    // authed changes.
    if (introducing && authed) preloadUserData();
  }, [introducing, authed]);
  if (!introducing) return children;
  return (
    <Suspense fallback={<div aria-hidden />}>
      <StartupIntro standalone ready={!bootstrapping} onFinished={() => setIntroducing(false)} />
    </Suspense>
  );
}
