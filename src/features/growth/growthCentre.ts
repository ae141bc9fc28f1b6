import type { ReactNode } from 'react';
import type { GrowthActionToken } from './growthAction.ts';
import type { GrowthHome } from './home.ts';

/** What every layout of the growth programme is given. It shows, and tells what the user wants. */
export interface GrowthCentreProps {
  /** Absent until it has been loaded. */
  home?: GrowthHome;
  /** Empty when nothing went wrong. */
  error: string;
  refreshing: boolean;
  action: GrowthActionToken;
  /** Stands above or beside all else. */
  rewardSlot?: ReactNode;
  /** Loads anew what is there. */
  onRefresh: () => unknown;
  /** Tries again what went wrong. */
  onRetry: () => unknown;
  onCheckIn: () => void;
  onClaim: (rewardClaimId: string) => void;
}
