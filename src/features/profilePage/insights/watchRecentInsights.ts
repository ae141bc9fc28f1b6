import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { insightsApi } from '#features/profile/api.ts';
import type { RecentInsight, RecentInsights } from '#features/profile/recentInsight.ts';
import type { InsightsStatus } from './RecentInsightsCard.tsx';

export interface ShownInsights {
  cards: readonly RecentInsight[];
  /** Why there are none. */
  status?: InsightsStatus;
}

const mostCards = 3;
const interval = 30_000;
/** So often it asks by itself, until the user comes back to the page. */
const mostPolls = 10;

/** What an answer gives to show. The service says in its warnings why it has nothing. */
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

/** Keeps the insights fresh while somebody looks at the page. Returns what stops it. */
export function watchRecentInsights(show: (insights: ShownInsights) => void): () => void {
  const time_zone = deviceTimeZone();
  const ended = new AbortController();
  const { signal } = ended;
  let isLoading = false;
  let isKnown = false;
  let polls = 0;

  async function load(): Promise<void> {
    if (isLoading) return;
    isLoading = true;
    const insights = await insightsApi
      .getRecentInsights({ time_zone })
      .then(shownInsights, () => undefined);
    isLoading = false;
    if (signal.aborted) return;
    if (insights) show(insights);
    // What somebody may be reading stays while the connection is gone.
    else if (!isKnown) show({ cards: [], status: 'unavailable' });
    isKnown ||= insights !== undefined;
  }
  function wake(): void {
    if (document.hidden) return;
    polls = 0;
    void load();
  }

  void load();
  const timer = setInterval(() => {
    if (document.hidden || polls === mostPolls) return;
    polls += 1;
    void load();
  }, interval);
  signal.addEventListener('abort', () => clearInterval(timer));
  onFocusOrReconnect(wake, signal);
  return () => ended.abort();
}
