import type { ReactNode } from 'react';
import type { GrowthActionToken } from './growthAction.ts';
import type { GrowthHome } from './home.ts';

/** Props of each layout of the growth page. A layout sends no requests by itself. */
export interface GrowthCentreProps {
  /** Undefined until the user's state has loaded. */
  home?: GrowthHome;
  /** Empty if there is no error. */
  error: string;
  refreshing: boolean;
  action: GrowthActionToken;
  /** Content above or beside everything else, such as the campaigns. */
  rewardSlot?: ReactNode;
  /** Loads all data again. */
  onRefresh: () => unknown;
  /** Repeats the request that has failed. */
  onRetry: () => unknown;
  onCheckIn: () => void;
  onClaim: (rewardClaimId: string) => void;
}
