import { buildConfig } from '#base/buildConfig.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

/** Two columns, the mobile shell, or a narrow browser. */
export type GrowthCenterForm = 'web' | 'android' | 'h5';

/** The form that fits here, unless one is wanted. */
export function useGrowthCenterForm(wanted?: GrowthCenterForm): GrowthCenterForm {
  const tabletOrWider = useTabletOrWider();
  if (wanted) return wanted;
  if (tabletOrWider) return 'web';
  return buildConfig.target === 'shell' ? 'android' : 'h5';
}
