import { limitConcurrency } from '#base/limitConcurrency.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import { isPlaceholderTitle } from '#models/moments/momentTitle.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

interface ActivityItem {
  moment_id: number;
  document_id: string;
}

/** Loads the titles of summaries, for moments without a title of their own. */
export function aiTitles({ get, set, session }: MomentStoreHandle) {
  const inTurn = limitConcurrency(4);

  /** Returns a function that loads the title of a moment, but only once for each state of the moment. */
  function titlesByState() {
    const states = new Map<number, string>();

    async function read(momentId: number, state: string): Promise<void> {
      if (session.aborted) return;
      const detail = await momentsApi.getMoment(momentId, ['document']).catch(() => undefined);
      const title = detail?.summary_document?.title.trim();
      if (title)
        set(({ timelineAiTitles }) => ({
          timelineAiTitles: { ...timelineAiTitles, [momentId]: title },
        }));
      else if (states.get(momentId) === state) states.delete(momentId);
    }

    return async (momentId: number, state: string): Promise<void> => {
      if (states.get(momentId) === state) return;
      states.set(momentId, state);
      await inTurn(() => read(momentId, state));
    };
  }
  const readRow = titlesByState();
  const readItem = titlesByState();

  return {
    loadRowTitles(moments: Moment[]): void {
      for (const { id, title, status, summary, summary_run_id = '', updated_at } of moments) {
        const hasSummary = Boolean(summary_run_id || summary?.trim());
        if (status === 'done' && hasSummary && isPlaceholderTitle(title))
          void readRow(id, `${summary_run_id}:${updated_at}`);
      }
    },

    /** Resolves once all titles have loaded or failed. */
    async loadActivityMomentTitles(items: readonly ActivityItem[]): Promise<void> {
      const { timelineAiTitles } = get();
      const untitled = items.filter(
        ({ moment_id, document_id }) => document_id.trim() && !timelineAiTitles[moment_id]?.trim(),
      );
      await Promise.all(untitled.map((item) => readItem(item.moment_id, item.document_id)));
    },
  };
}
