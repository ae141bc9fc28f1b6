import { buildConfig } from '#base/buildConfig.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

/**
 * The layout of the growth page: `web` has two columns. `android` (the mobile shell) and `h5` (narrow browsers) have
 * one.
 */
export type GrowthCenterForm = 'web' | 'android' | 'h5';

/** Returns the wanted layout. If it is undefined, returns the layout that fits the device. */
export function useGrowthCenterForm(wanted?: GrowthCenterForm): GrowthCenterForm {
  const tabletOrWider = useTabletOrWider();
  if (wanted) return wanted;
  if (tabletOrWider) return 'web';
  return buildConfig.target === 'shell' ? 'android' : 'h5';
}
