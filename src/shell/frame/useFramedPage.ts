import { useCurrentPath } from '#app/navigation.ts';
import { appRoutes } from '#app/paths.ts';
import { isThreadRoute } from '#assistant/chat/threadRoute.ts';
import { isLiveSessionVisible } from '#recording/page/liveSessionVisibility.ts';
import { useRecorderStore } from '#recording/recorderStore.ts';
import { buildConfig } from '#transport/http/buildConfig.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

/** What the frame must know of the page that it surrounds. */
export function useFramedPage() {
  const path = useCurrentPath();
  const tabletOrWider = useTabletOrWider();
  const mobile = buildConfig.target === 'shell' || !tabletOrWider;
  const live = useRecorderStore(
    ({ recording, stopping, minimized }) =>
      path === appRoutes.record && isLiveSessionVisible({ recording, stopping, minimized, mobile }),
  );
  return { path, tabletOrWider, live, isChat: isThreadRoute(path) };
}
