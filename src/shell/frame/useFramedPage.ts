/*
 * Gathers the current path and page, the width class of the window and the state of the recorder
 * into one result for the frame.
 */
import { buildConfig } from '#base/buildConfig.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isLiveSessionVisible } from '#features/recording/liveSessionVisibility.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { useCurrentPage } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { isThreadRoute } from '#routing/threadRoute.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

/** Returns what the frame needs to know about the current page. */
export function useFramedPage() {
  const path = useCurrentPath();
  const page = useCurrentPage();
  const tabletOrWider = useTabletOrWider();
  const mobile = buildConfig.target === 'shell' || !tabletOrWider;
  // The path is tested inside the selector, so away from the record page the result stays false,
  // and recorder changes cause no render through it.
  const live = useRecorderStore(
    (recorder) => path === appRoutes.record && isLiveSessionVisible(recorder, mobile),
  );
  return { path, page, tabletOrWider, live, isChat: isThreadRoute(path) };
}
