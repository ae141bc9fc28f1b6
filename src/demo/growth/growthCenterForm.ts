import { buildConfig } from '#base/buildConfig.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

/** The layout of the growth page: two columns, or one column in the mobile shell or in a narrow browser. */
export type GrowthCenterForm = 'web' | 'android' | 'h5';

/** Returns the wanted layout. If it is undefined, returns the layout that fits the device. */
export function useGrowthCenterForm(wanted?: GrowthCenterForm): GrowthCenterForm {
  const tabletOrWider = useTabletOrWider();
  if (wanted) return wanted;
  if (tabletOrWider) return 'web';
  return buildConfig.target === 'shell' ? 'android' : 'h5';
}
