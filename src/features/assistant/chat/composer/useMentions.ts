import { type KeyboardEvent, useState } from 'react';
import { type MentionQuery, mentionQueryAt } from '#features/moments/mentions/mentionQuery.ts';
import { useMomentMentions } from '#features/moments/mentions/useMomentMentions.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useThreadMeeting } from '../meeting/useThreadMeeting.ts';
import { maxMoments } from '../send/turnReferences.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { setDraft, writeOn } from './draftField.ts';
import { handleListKey } from './handleListKey.ts';
import { changeShownDraft, useShownDraft } from './shownDraft.ts';

/** Insert a space before the at sign after these characters. Otherwise, the text would look like an email address. */
const needsBlank = /[\w@/.:+-]$/;

/** Lets the user attach moments by typing an at sign in the draft. */
export function useMentions({ place, field }: ChatWorkspace, enabled: boolean) {
  const [mention, setMention] = useState<MentionQuery>();
  const [wantedIndex, setIndex] = useState(-1);
  const { moments } = useShownDraft();
  const hasMeeting = useThreadMeeting(place) !== undefined;
  const allMoments = useMomentStore((store) => store.moments);
  const active = enabled ? mention : undefined;
  const found = useMomentMentions(allMoments, active?.query);
  const options = found.matches.filter(({ id }) => !moments.some((moment) => moment.id === id));
  const index = Math.min(wantedIndex, options.length - 1);
  /** The meeting of the thread counts as one of the moments. */
  const isFull = moments.length >= maxMoments - (hasMeeting ? 1 : 0);
  const open = active !== undefined && options.length > 0;

  function change(next?: MentionQuery) {
    setMention(next);
    setIndex(-1);
  }

  function pick({ id, title }: Moment) {
    if (!active || isFull) return;
    const { value } = field.current!;
    changeShownDraft({ moments: [...moments, { id, title }] });
    setDraft(value.slice(0, active.start) + value.slice(active.end));
    change();
    writeOn(field.current, active.start);
  }

  return {
    isActive: mention !== undefined,
    open,
    options,
    index,
    isFull,
    loading: found.loading,
    failed: found.failed,
    retry: found.retry,
    pick,
    close: () => change(),

    /** Updates the mention after a change of the text or the caret. */
    update({ value, selectionStart, selectionEnd }: HTMLTextAreaElement) {
      const next = mentionQueryAt(value, selectionStart, selectionEnd);
      const isSame =
        next?.start === mention?.start &&
        next?.end === mention?.end &&
        next?.query === mention?.query;
      if (!isSame) change(next);
    },

    /** Begins a mention at the caret. */
    begin() {
      const { value, selectionStart, selectionEnd } = field.current!;
      const existing = mentionQueryAt(value, selectionStart, selectionEnd);
      if (existing) {
        change(existing);
        field.current!.focus();
        return;
      }
      const before = value.slice(0, selectionStart);
      const text = `${before}${needsBlank.test(before) ? ' ' : ''}@`;
      setDraft(text + value.slice(selectionEnd));
      change({ start: text.length - 1, end: text.length, query: '' });
      writeOn(field.current, text.length);
    },

    /** Returns whether the list of moments has handled the key. */
    handleKey(event: KeyboardEvent): boolean {
      if (!open) return false;
      const list = { index, count: options.length, select: setIndex, close: () => change() };
      if (handleListKey(event, list)) return true;
      const isTab = event.key === 'Tab';
      if (!isTab && (event.key !== 'Enter' || event.shiftKey)) return false;
      const chosen = isFull ? undefined : options[index];
      if (chosen) pick(chosen);
      else if (isTab) change();
      // Without a chosen moment, let the Tab key move the focus as usual.
      if (chosen || !isTab) event.preventDefault();
      return true;
    },
  };
}
