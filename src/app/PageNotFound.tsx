import { useAuthStore } from '#features/account/session/authStore.ts';
import { StartupErrorScreen } from '#features/account/session/StartupErrorScreen.tsx';
import { RouteErrorElement } from './RouteErrorElement.tsx';

/** Nothing has this address. Whether that is said within the frame depends on the session, which may still come. */
export function PageNotFound() {
  const bootstrapping = useAuthStore((state) => state.bootstrapping);
  return bootstrapping ? <StartupErrorScreen /> : <RouteErrorElement notFound />;
}
