import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { useMomentStore } from '../../momentStore.ts';
import { isPlaceholderTitle, momentDisplayTitle } from '../../momentTitle.ts';

/** The title of a moment, and its editor. */
export function useDetailTitle(detail?: MomentDetail) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const updateMoment = useMomentStore((store) => store.updateMoment);
  const [editingTitle, setEditingTitle] = useState(false);
  const [titleDraft, setDraft] = useState('');
  /** Ahead of what is drawn. */
  const written = useRef('');
  function setTitleDraft(title: string): void {
    written.current = title;
    setDraft(title);
  }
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

  const id = moment?.id;
  // Who is writing a title needs no other.
  const isUntitled = moment !== undefined && !editingTitle && isPlaceholderTitle(moment.title);
  const betterTitle = isUntitled && aiTitle !== moment.title ? aiTitle : '';
  useEffect(() => {
    // The placeholder stays where this fails.
    if (id !== undefined && betterTitle) updateMoment(id, { title: betterTitle }).catch(() => {});
  }, [id, betterTitle, updateMoment]);

  return {
    aiTitle,
    displayTitle,
    editingTitle,
    titleDraft,
    setEditingTitle,
    setTitleDraft,
    startEditTitle() {
      setTitleDraft(displayTitle);
      setEditingTitle(true);
    },
    async handleSaveTitle() {
      const title = titleDraft.trim();
      if (moment && title && titleDraft !== moment.title) {
        try {
          await updateMoment(moment.id, { title });
        } catch (failure) {
          // What was typed stays in the editor.
          report(failure, t('common.saveFailed'));
          return;
        }
      }
      // Whoever has typed on is not done.
      if (written.current === titleDraft) setEditingTitle(false);
    },
  };
}
