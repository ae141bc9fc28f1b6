import type { RecentInsight, RecentInsights } from '#features/profile/recentInsight.ts';
import type { InsightsStatus } from './RecentInsightsCard.tsx';

export interface ShownInsights {
  cards: readonly RecentInsight[];
  /** The reason why there are no insights. */
  status?: InsightsStatus;
}

const mostCards = 3;

/** Returns the insights to show. If there are none, the warnings of the response contain the reason. */
export function shownInsights({ cards, warnings }: RecentInsights): ShownInsights {
  const state = warnings.find(
    ({ code, metadata }) =>
      code === 'KG_PROFILE_OPTIONAL_DATA_MISSING' && metadata.component === 'recent_insights',
  )?.metadata.state;
  const isUnavailable =
    state === 'unavailable' || warnings.some(({ code }) => code === 'PROFILE_INSIGHT_UNAVAILABLE');
  if (isUnavailable) return { cards: [], status: 'unavailable' };
  const shown = state === 'empty' || state === 'rejected' ? [] : cards.slice(0, mostCards);
  return { cards: shown, status: shown.length === 0 ? 'empty' : undefined };
}
