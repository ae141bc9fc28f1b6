import { useEffect } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import { appRoutes } from '#routing/paths.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { syncThemeColor } from '#ui/palette/themeColor.ts';
import { useFramedPage } from './useFramedPage.ts';

/** Gives the browser's address bar or the phone's status bar the colour of the adjacent part of the frame. */
export function useFrameThemeColor(headerShown: boolean): void {
  const { path, tabletOrWider } = useFramedPage();
  const { skinId, appearance, slots } = useSkinContext();
  useEffect(() => {
    if (!tabletOrWider && path === appRoutes.growthInvite)
      syncThemeColor('light', '--vl-invite-art-bg');
    else if (buildConfig.target === 'shell' && skinId === 'default')
      syncThemeColor(appearance, '--vl-status-bar');
    else syncThemeColor(appearance, headerShown ? '--vl-panel' : '--vl-bg');
  }, [path, tabletOrWider, skinId, appearance, slots, headerShown]);
}
