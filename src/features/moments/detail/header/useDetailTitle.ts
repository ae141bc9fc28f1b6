import { useEffect, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isPlaceholderTitle, momentDisplayTitle } from '#models/moments/momentTitle.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { outcomeOf, unsavedReasons } from '#ui/saving/saveOutcome.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../../momentStore.ts';

/** Replaces a placeholder title by the title of the summary. */
function useSummaryTitle(momentId: number, moment: Moment | undefined, aiTitle: string): void {
  const isUntitled = moment !== undefined && isPlaceholderTitle(moment.title);
  const betterTitle = isUntitled && aiTitle !== moment.title ? aiTitle : '';
  useEffect(() => {
    if (!betterTitle) return;
    const { updateMoment } = useMomentStore.getState();
    // If this request fails, the placeholder stays.
    updateMoment(momentId, { title: betterTitle }).catch(() => {});
  }, [momentId, betterTitle]);
}

/** Returns the title of a moment, and the state of the title editor. */
export function useDetailTitle(momentId: number, detail?: MomentDetail) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const isMounted = useIsMounted();
  /** The title at the time when the editor was opened, and the title in the editor. Undefined while it is closed. */
  const [editor, setEditor] = useState<{ opened: string; draft: string }>();
  /** The title that is being saved. The user can already write and save another one. */
  const [sentDraft, setSentDraft] = useState<string>();
  const moment = detail?.moment;
  const aiTitle = detail?.summary_document?.title.trim() ?? '';
  const displayTitle = moment
    ? momentDisplayTitle(
        moment.id,
        moment.title,
        { [moment.id]: aiTitle },
        moment.occurred_at ?? moment.created_at,
      )
    : '';

  const hasChanged = editor !== undefined && editor.draft !== editor.opened;
  const title = normalizeName(editor?.draft ?? '');
  const unsavedText = useUnsavedText(hasChanged ? title : '', {
    async saveAfterLeaving() {
      await useMomentStore.getState().updateMoment(momentId, { title });
      return 'saved';
    },
  });

  // Keep the title as long as the user is editing it.
  useSummaryTitle(momentId, moment, editor ? '' : aiTitle);

  /** Saves the title in the editor, and shows why if this fails. Resolves to whether the title was saved. */
  async function renameOrExplain(): Promise<boolean> {
    const { updateMoment, refreshMoment } = useMomentStore.getState();
    try {
      await updateMoment(momentId, { title });
      // The editor stays open if the user types on. Compare that text with the new title.
      setEditor((now) => now && { ...now, opened: title });
      return true;
    } catch (failure) {
      // Without a fallback, the message says that the user has no access or that the moment was deleted.
      const fallback = outcomeOf(failure) in unsavedReasons ? undefined : t('common.saveFailed');
      if (isMounted()) report(failure, { fallback });
    }
    // Another device may have deleted the moment. Load it again, so that the sidebar doesn't show a deleted moment.
    refreshMoment(momentId).catch(() => {});
    return false;
  }

  async function saveTitle(): Promise<boolean> {
    // After a failure, the editor stays open. If the user leaves the page, the client tries to save the title again.
    if (hasChanged && title !== '' && !(await renameOrExplain())) return false;
    // If the user has typed on while the title was being saved, the editor stays open.
    setEditor((now) => (now?.draft === editor?.draft ? undefined : now));
    return true;
  }

  return {
    aiTitle,
    displayTitle,
    editingTitle: editor !== undefined,
    titleDraft: editor?.draft ?? '',
    setTitleDraft: (draft: string) => setEditor((now) => now && { ...now, draft }),
    startEditTitle: () => setEditor({ opened: displayTitle, draft: displayTitle }),
    isSavingTitle: editor !== undefined && editor.draft === sentDraft,
    async handleSaveTitle() {
      const sent = editor?.draft;
      setSentDraft(sent);
      await unsavedText.submit(saveTitle);
      setSentDraft((latest) => (latest === sent ? undefined : latest));
    },
    cancel() {
      unsavedText.cancel();
      setEditor(undefined);
    },
  };
}
