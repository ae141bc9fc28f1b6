import '#base/unbuilt.ts';

export interface GrowthFeedbackHostProps {
  userId?: number;
}

/** Shows what the user has just earned. */
export const GrowthFeedbackHost = (_props: GrowthFeedbackHostProps): null => null;
