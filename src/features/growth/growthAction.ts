/** What runs: "check-in", the id of a claimed reward, or "activity:" with the id of a gift. */
export type GrowthActionToken = string | undefined;

export const checkInAction = 'check-in';
export const activityAction = (grantId: string): string => `activity:${grantId}`;
