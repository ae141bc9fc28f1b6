/*
 * Provides a sample breakdown of three hours of talk by purpose, with each duration derived from
 * its percentage.
 */
import type { ConversationComposition } from '#features/profile/conversationComposition.ts';

const threeHours = 3 * 60 * 60 * 1000;

/**
 * The percentages must add up to 100 so that the durations add up to the full three hours. For
 * example, 36 percent gives 3,888,000 ms.
 */
const shares = {
  information_organization: 36,
  exploration: 28,
  decision: 16,
  action: 12,
  relationship_emotion: 8,
} as const;

export const demoComposition: ConversationComposition = {
  expression_duration_ms: threeHours,
  warnings: [],
  function_shares: Object.entries(shares).map(([purpose, percent]) => ({
    function: purpose as keyof typeof shares,
    percent,
    duration_ms: (threeHours * percent) / 100,
  })),
};
