/*
 * Wraps the given `confirm` in one function per question. Each returns the result of `confirm`
 * unchanged and carries out nothing itself, so acting on the answer is up to the caller.
 */
import { formatShortDateTime } from '#i18n/dates.ts';
import { t } from '#i18n/texts.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';

/** Returns the questions that a console asks before an action that the audience or a colleague would notice. */
export const consoleQuestions = (confirm: Confirm) => ({
  // `since` is the unformatted time; it is put into readable form only when the question is asked.
  confirmTakeOver: (since: string) =>
    confirm({
      title: t('conference.takeOver.title'),
      description: t('conference.takeOver.description', { time: formatShortDateTime(since) }),
      confirmLabel: t('conference.takeOver.confirm'),
    }),
  confirmSecondTalk: () =>
    confirm({
      title: t('conference.secondTalk.title'),
      description: t('conference.secondTalk.description'),
      confirmLabel: t('conference.secondTalk.confirm'),
    }),
  // `isOurs` changes only the description. Of these questions, this is the only one that sets
  // `danger`.
  confirmEnd: (isOurs: boolean) =>
    confirm({
      title: t('conference.media.stopBroadcast'),
      description: t(isOurs ? 'conference.editor.endHint' : 'conference.takeOver.endHint'),
      confirmLabel: t('conference.media.stopBroadcast'),
      danger: true,
    }),
  confirmLeave: () =>
    confirm({
      title: t('conference.media.leaveTitle'),
      description: t('conference.media.leaveDescription'),
      confirmLabel: t('conference.media.leave'),
    }),
});
