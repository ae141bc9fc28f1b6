import { useEffect, useRef, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { outcomeOf } from '#ui/saving/autosave.ts';
import { unsavedReasons } from '#ui/saving/unsavedReasons.ts';
import { useOthersWords, useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { titleOfOthers } from '#models/moments/titleOfOthers.ts';
import { useMomentStore } from '../../momentStore.ts';
import { isPlaceholderTitle, momentDisplayTitle } from '#models/moments/momentTitle.ts';

/** The title of a moment, and its editor. */
export function useDetailTitle(momentId: number, detail?: MomentDetail) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const showOthersWords = useOthersWords();
  const offerWords = useUnsavedTextToast();
  const { updateMoment, refreshMoment } = useMomentStore.getState();
  const [editingTitle, setEditingTitle] = useState(false);
  const [openedTitle, setOpenedTitle] = useState('');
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

  /** What stood there when the writing began, and what was sent since. Any other title is somebody else's. */
  const expected = useRef<string[]>([]);

  /** Saves a title, or gives the one that somebody else has chosen meanwhile. */
  async function rename(title: string): Promise<string | undefined> {
    const known = expected.current;
    known.push(title);
    const othersTitle = await titleOfOthers(momentId, known);
    if (othersTitle !== undefined) {
      // A save that has begun already was asked for by somebody who had not seen it.
      expected.current = [...known, othersTitle];
      return othersTitle;
    }
    await updateMoment(momentId, { title });
    return undefined;
  }

  const title = normalizeName(titleDraft);
  const { hasLeft, follow, giveUp } = useUnsubmitted({
    place: { kind: 'title', momentId },
    isChanged: editingTitle && title !== '' && titleDraft !== openedTitle,
    save: async (written) => ((await rename(written)) === undefined ? 'saved' : 'conflict'),
    readValue: () => title,
  });

  // Who is writing a title needs no other.
  const isUntitled = moment !== undefined && !editingTitle && isPlaceholderTitle(moment.title);
  const betterTitle = isUntitled && aiTitle !== moment.title ? aiTitle : '';
  useEffect(() => {
    // The placeholder stays where this fails.
    if (betterTitle) updateMoment(momentId, { title: betterTitle }).catch(() => {});
  }, [momentId, betterTitle, updateMoment]);

  async function saveTitle(): Promise<boolean> {
    if (moment && title && titleDraft !== moment.title) {
      try {
        const othersTitle = await rename(title);
        if (othersTitle !== undefined) {
          if (!hasLeft()) showOthersWords(othersTitle);
          // Whoever gives up their own title now sees the one that holds.
          refreshMoment(momentId).catch(() => {});
          return false;
        }
      } catch (failure) {
        // What was typed stays in the editor, and is saved once more when that has gone.
        const told = outcomeOf(failure) in unsavedReasons ? undefined : t('common.saveFailed');
        if (!hasLeft()) report(failure, { fallback: told });
        return false;
      }
    }
    // Whoever has typed on is not done.
    if (written.current === titleDraft) setEditingTitle(false);
    return true;
  }

  return {
    aiTitle,
    displayTitle,
    editingTitle,
    titleDraft,
    setTitleDraft,
    startEditTitle() {
      setTitleDraft(displayTitle);
      setOpenedTitle(displayTitle);
      expected.current = [moment?.title ?? ''];
      setEditingTitle(true);
    },
    handleSaveTitle: () => void follow(saveTitle()),
    cancel() {
      giveUp();
      setEditingTitle(false);
    },
    /** Closes it without saving. Whoever goes back has not said that they give up what they have typed. */
    leaveEditor() {
      if (titleDraft !== openedTitle) offerWords(title);
      setEditingTitle(false);
    },
  };
}
