import type { GrowthActionToken } from '../growthAction.ts';

/** The actions that the user can take in a campaign, and their state. */
export interface ActivityActions {
  /** The action that is running. */
  action: GrowthActionToken;
  checkedIn: boolean;
  readOnly: boolean;
  onCheckIn: () => void;
  /** Receives the id of a grant, which is a benefit that the user has earned. */
  onClaim: (grantId: string) => void;
}
