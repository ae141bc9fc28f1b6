import { waitUnlessAborted } from '#base/abortable.ts';
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import { watchSleep } from '#base/watchSleep.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import { isAbortError, isNotFoundError } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { CHAT_INPUT_LIMIT, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import { MeetingNotReadyError, momentIdOf } from '../meeting/meetingReference.ts';
import { meetingTitle } from '../meeting/meetingTitle.ts';
import { useChatStore } from '../chatStore.ts';
import type { NextQuestion } from '../threads/nextQuestion.ts';
import { type ChatThread, isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatPlace } from '../place.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { MomentNotReadyError, type PlannedTurn, prepareTurn, textToSend } from './prepareTurn.ts';
import { maxMoments, momentReference, turnReferences } from './turnReferences.ts';

/** Where a turn comes from that the user has not written. */
interface TurnOrigin {
  /** What it is about, in place of what the user has added. */
  moments?: MomentContext[];
  /** The conversation starter that was chosen. */
  starterId?: string;
}

export interface Sending {
  submit: (text: string, origin?: TurnOrigin) => Promise<void>;
  stop: () => void;
}

interface Tell {
  show: ShowToast;
  report: ReportFailure;
  t: Translate;
  /** Whether the page is still there on which the words of a failed turn wait. */
  isShown: () => boolean;
}

/** Sends turns, and stops them, whether they are still being made ready or already answered. */
export function createSending({ kind }: ChatPlace, { show, report, t, isShown }: Tell): Sending {
  const chat = useChatStore.getState;
  const threadOf = (key: string) => chat().threads.find((thread) => thread.key === key);

  /** The meeting that the thread is about, where threads have one. */
  function meetingOf(key: string): PlannedTurn['meeting'] {
    const reference = useWorkspaceMeetingStore.getState().bindings[key];
    return kind === 'thread' && reference
      ? { reference, title: meetingTitle(reference) }
      : undefined;
  }

  function planTurn(
    { key, next }: ChatThread,
    text: string,
    { moments, starterId }: TurnOrigin,
  ): PlannedTurn {
    const { attachments, skill, document } = next;
    if (moments)
      return {
        text: text.trim(),
        attachments,
        momentIds: moments.map(({ id }) => id),
        references: moments.map(momentReference),
      };
    const meeting = meetingOf(key);
    const heldMoment = momentIdOf(meeting?.reference);
    return {
      text: text.trim() || (skill ? `/${skill}` : ''),
      skill,
      document,
      attachments,
      momentIds: next.moments.map(({ id }) => id).filter((id) => id !== heldMoment),
      meeting,
      references: turnReferences(next),
      starterId,
    };
  }

  /** Tells the user why a turn cannot go out as it is. */
  function refuse({ text, attachments, momentIds, meeting }: PlannedTurn): boolean {
    const refusal = attachments.map((file) => assetFileRules.check(file)).find(Boolean);
    if (!text) show(t('chat.contentRequired'), 'info');
    else if (refusal) show(t(refusal), 'error');
    else if (momentIds.length + (meeting ? 1 : 0) > maxMoments)
      show(t('ui2.shell.meeting.referenceLimit'), 'info');
    else return false;
    return true;
  }

  /** Whether a turn waits in the field of its thread. */
  function isInField(key: string, text: string, sent: NextQuestion): boolean {
    const now = threadOf(key)?.next;
    return (
      now !== undefined &&
      now.text.includes(text) &&
      sent.attachments.every((file) => now.attachments.includes(file)) &&
      sent.moments.every((moment) => now.moments.includes(moment)) &&
      sent.document === now.document &&
      sent.skill === now.skill
    );
  }

  function tellFailure(failure: unknown, again?: () => Promise<void>): void {
    if (failure instanceof MomentNotReadyError) show(t('chat.referenceNotReady'), 'error');
    else if (failure instanceof MeetingNotReadyError) show(t('ui2.shell.meeting.notReady'), 'info');
    // Somebody has deleted it meanwhile, or no longer shares it: to try again would not help.
    else if (isNotFoundError(failure)) show(t('chat.referenceGone'), 'error');
    else {
      const fallback = t('ui2.threadView.turn.sendFailed');
      const action = again && { label: t('common.retry'), onClick: again };
      // No list shows a thread in which nothing was asked yet.
      const dismiss = report(failure, { fallback, action, persistent: again !== undefined });
      if (again) onSessionReset(dismiss);
    }
  }

  /** Empties the composer, but not of what the user has added since the turn went off. */
  const clearInput = (key: string, text: string, turn: PlannedTurn, sent: NextQuestion): void =>
    chat().changeNext(key, (now) => ({
      ...(now.text === text && { text: '', sent: text }),
      attachments: now.attachments.filter((file) => !sent.attachments.includes(file)),
      moments: now.moments.filter((moment) => !sent.moments.includes(moment)),
      skill: now.skill === turn.skill ? undefined : now.skill,
      document: now.document === turn.document ? undefined : now.document,
      preparing: undefined,
    }));

  /** Makes a turn ready and asks it, also when the user has left the page meanwhile. */
  async function send(key: string, text: string, turn: PlannedTurn, sent: NextQuestion) {
    const control = new AbortController();
    chat().changeNext(key, { preparing: control });
    try {
      const prepare = async () => {
        const endWatch = watchSleep(() => control.abort(new Error('The device has slept')));
        try {
          const input = await prepareTurn(turn, control.signal);
          // The service takes no question before it has stopped the last answer: until then, this one stays with its writer.
          await waitUnlessAborted(Promise.allSettled([threadOf(key)?.stopping]), control.signal);
          return input;
        } finally {
          endWatch();
        }
      };
      // A page that is loaded again would have to send its files anew.
      const chatInput = await (turn.attachments.length > 0
        ? withUnloadWarning(prepare)
        : prepare());
      control.signal.throwIfAborted();
      // The user has approved or continued something meanwhile: the words wait in their place.
      const now = threadOf(key);
      if (now && isAnswering(now)) return;
      clearInput(key, text, turn, sent);
      await chat().ask(chatInput, key);
    } catch (failure) {
      // Its writer has thought better of it.
      if (isAbortError(control.signal.reason)) return;
      control.abort();
      const waits = isInField(key, text, sent);
      const isSeen = waits && isShown() && activeThread(chat()).key === key;
      const again = async () => {
        // Who has sent it from there since wants it only once.
        if (!waits || isInField(key, text, sent)) await send(key, text, turn, sent);
      };
      tellFailure(failure, threadOf(key) && !isSeen ? again : undefined);
    } finally {
      chat().changeNext(key, ({ preparing }) =>
        preparing === control ? { preparing: undefined } : {},
      );
    }
  }

  return {
    async submit(text, origin = {}) {
      const thread = activeThread(chat());
      if (isAnswering(thread) || thread.next.preparing) return;
      const turn = planTurn(thread, text, origin);
      // The name of a file counts, too.
      if ([text, textToSend(turn)].some(isChatInputTooLong)) {
        show(t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT }), 'info');
        return;
      }
      if (refuse(turn)) return;
      await send(thread.key, text, turn, thread.next);
    },

    stop() {
      const thread = activeThread(chat());
      if (isAnswering(thread)) return void chat().cancelChat();
      thread.next.preparing?.abort();
      chat().changeNext(thread.key, { preparing: undefined });
    },
  };
}
