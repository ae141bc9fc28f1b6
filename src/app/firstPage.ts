import { isValidElement } from 'react';
import { useAuthStore } from '#transport/session/authStore.ts';
import { RequireSignIn } from './guards.tsx';
import { preloadPages } from './lazyPage.tsx';
import { ApplicationFrame, LoginPage } from './pages.ts';
import { appRouter } from './router.ts';

/** Loads the page that the first address will show, and the frame around it. */
export async function preloadFirstPage(): Promise<void> {
  const { authed, bootstrapping } = useAuthStore.getState();
  const loads: Promise<unknown>[] = [];
  for (const { route } of appRouter.state.matches) {
    const guarded = isValidElement(route.element) && route.element.type === RequireSignIn;
    if (guarded && !authed && !bootstrapping) {
      loads.push(LoginPage.preload());
      break;
    }
    if (route.handle?.shell === 'app') loads.push(ApplicationFrame.preload());
    loads.push(preloadPages(route.element));
  }
  // What fails here fails again when the page is shown, and is dealt with there.
  await Promise.allSettled(loads);
}
