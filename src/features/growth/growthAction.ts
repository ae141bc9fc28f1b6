/** The running action: "check-in", the id of a reward claim, or "activity:" with the id of a grant. */
export type GrowthActionToken = string | undefined;

export const checkInAction = 'check-in';
export const activityAction = (grantId: string): string => `activity:${grantId}`;

/** Whether a button has to wait because another action is running. */
export const isOtherRunning = (running: GrowthActionToken, own: string): boolean =>
  running !== undefined && running !== own;
