import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { openDetail } from './state.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

async function readTranslations(
  { id, summary_run_id }: MomentDetail['moment'],
  languages: string[],
): Promise<SummaryDocument[]> {
  const read = await momentsApi.getMoment(id, ['document', 'speaker_map'], languages);
  return read.moment.summary_run_id === summary_run_id ? read.summary_documents : [];
}

/** Loads the shown translations again, so that they aren't lost when the moment is refreshed. */
export async function rereadTranslations(shown?: MomentDetail): Promise<SummaryDocument[]> {
  if (!shown?.summary_documents.length) return [];
  const languages = shown.summary_documents.map(({ language }) => language);
  return readTranslations(shown.moment, languages).catch(() => []);
}

/** Loads the open summary in the other languages in which the service has written it. */
export function summaryTranslations({ get, set }: MomentStoreHandle) {
  const runsInOneLanguage = new Set<string>();

  return async function loadSummaryTranslations(momentId: number): Promise<void> {
    const shown = openDetail(get(), momentId);
    const runId = shown?.moment.summary_run_id;
    if (!shown || !runId || runsInOneLanguage.has(runId)) return;
    if (!shown.summary_document || shown.summary_documents.length > 0) return;
    try {
      const { output_languages } = await summaryRunsApi.getSummaryRun(runId);
      if (output_languages.length === 0) {
        runsInOneLanguage.add(runId);
        return;
      }
      const summary_documents = await readTranslations(shown.moment, output_languages);
      set((state) => {
        const open = openDetail(state, momentId);
        const isSameRun = open?.moment.summary_run_id === runId;
        return open && isSameRun ? { currentDetail: { ...open, summary_documents } } : {};
      });
    } catch {
      // Show the summary in its original language. The translations are requested again when the moment is next opened.
    }
  };
}
