import type { GrowthActionToken } from '../growthAction.ts';

/** What the user can do in a campaign. */
export interface ActivityActions {
  /** What is being done now. */
  action: GrowthActionToken;
  checkedIn: boolean;
  readOnly: boolean;
  onCheckIn: () => void;
  /** Called with the id of a gift. */
  onClaim: (grantId: string) => void;
}
