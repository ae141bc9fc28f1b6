import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { Suggestion } from './suggestion.ts';

interface HotwordBatchReviewProps {
  items: readonly Suggestion[];
  busyIds: readonly string[];
  /** A tighter form. */
  compact?: boolean;
  onAccept: (suggestions: readonly Suggestion[]) => Promise<void>;
}

/** Suggested phrases, which the user accepts all at once but for those that they take out. */
export const HotwordBatchReview: FunctionComponent<HotwordBatchReviewProps> = () => null;
