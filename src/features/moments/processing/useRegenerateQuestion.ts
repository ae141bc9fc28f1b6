import { useTranslation } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import { partsToCompare } from '#models/moments/isMomentOutdated.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../momentStore.ts';
import { openDetail } from '../store/state.ts';

/** Loads the current summaries, because other people may have edited them. */
async function readNow(momentId: number): Promise<MomentDetail> {
  const { getState } = useMomentStore;
  const shown = openDetail(getState(), momentId)?.summary_documents ?? [];
  const languages = shown.map(({ language }) => language);
  const now = await momentsApi.getMoment(momentId, partsToCompare, languages);
  for (const document of [now.summary_document, ...now.summary_documents])
    if (document) getState().showSummary(document);
  return now;
}

/** Whether somebody has edited the summary in any language. A new summary would not contain these changes. */
const isSummaryEdited = ({ summary_document, summary_documents }: MomentDetail): boolean =>
  [summary_document, ...summary_documents].some((document) => document?.is_edited);

/** Asks the user before a new summary replaces an edited one. */
export function useRegenerateQuestion(momentId: number) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [confirm, dialog] = useConfirm();
  const read = () =>
    readNow(momentId).catch((failure: unknown) => {
      report(failure);
      throw failure;
    });

  async function askAbout(shown: MomentDetail, hint: string): Promise<Moment | undefined> {
    let now = shown;
    const isEdited = isSummaryEdited(shown);
    const isWanted = await confirm({
      title: t('detail.regenerateConfirm'),
      description: isEdited ? hint : undefined,
      danger: isEdited,
      confirmLabel: t('common.regenerate'),
      action: async () => void (now = await read()),
    });
    if (!isWanted) return undefined;
    const isAsAsked = now.summary_document?.revision === shown.summary_document?.revision;
    return isAsAsked || !isSummaryEdited(now)
      ? now.moment
      : askAbout(now, t('detail.regenerateCorrectedHint'));
  }
  /**
   * Resolves to the current moment if the user agrees, or else to undefined. If the summary was edited while the dialog
   * was open, the user is asked again.
   */
  const ask = () =>
    read().then(
      (shown) => askAbout(shown, t('detail.regenerateEditedHint')),
      () => undefined,
    );
  return [ask, dialog] as const;
}
