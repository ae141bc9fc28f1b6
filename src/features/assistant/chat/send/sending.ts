import { waitUnlessAborted } from '#base/abortable.ts';
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import { watchSleep } from '#base/watchSleep.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import { isAbortError, isNotFoundError } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { useChatStore } from '../chatStore.ts';
import { containsDraft, type Draft, emptyDraft } from '../drafts/draft.ts';
import { MeetingNotReadyError } from '../meeting/meetingReference.ts';
import type { ChatPlace } from '../place.ts';
import { isAnswering, isAtWork } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import { planTurn, refusalOf, type TurnOrigin } from './planTurn.ts';
import { MomentNotReadyError, type PlannedTurn, prepareTurn } from './prepareTurn.ts';

export interface Sending {
  submit: (text: string, origin?: TurnOrigin) => Promise<void>;
  stop: () => void;
}

interface Feedback {
  show: ShowToast;
  report: ReportFailure;
  t: Translate;
  /** Whether the chat is still open. */
  isShown: () => boolean;
}

/** Creates the functions that send a question, and that stop it while it is being prepared or answered. */
export function createSending(
  { kind }: ChatPlace,
  { show, report, t, isShown }: Feedback,
): Sending {
  const chat = useChatStore.getState;
  const threadOf = (key: string) => chat().threads.find((thread) => thread.key === key);

  function showFailure(failure: unknown, again?: () => Promise<void>): void {
    if (failure instanceof MomentNotReadyError) show(t('chat.referenceNotReady'), 'error');
    else if (failure instanceof MeetingNotReadyError) show(t('ui2.shell.meeting.notReady'), 'info');
    // An attached moment was deleted, or is no longer shared with the user, so a retry wouldn't help.
    else if (isNotFoundError(failure)) show(t('chat.referenceGone'), 'error');
    else {
      const fallback = t('ui2.threadView.turn.sendFailed');
      const action = again && { label: t('common.retry'), onClick: again };
      // Keep this message open, because it is the only way to retry. A thread without messages is missing from the list
      // of threads.
      const dismiss = report(failure, { fallback, action, persistent: again !== undefined });
      if (again) onSessionReset(dismiss);
    }
  }

  /** Says why a question wasn't sent. Offers a retry, unless the user sees the question in the text field. */
  function reportUnsent(failure: unknown, key: string, turn: PlannedTurn, question: Draft): void {
    const isInField = () => containsDraft(threadOf(key)?.draft ?? emptyDraft, question);
    const wasInField = isInField();
    const isSeen = wasInField && isShown() && activeThread(chat()).key === key;
    const retry = async () => {
      // If the question is no longer in the text field, the user has already sent it again.
      if (!wasInField || isInField()) await send(key, turn, question);
    };
    showFailure(failure, threadOf(key) && !isSeen ? retry : undefined);
  }

  /** Returns a question as the service expects it. Aborts the preparation if the device sleeps meanwhile. */
  async function prepare(key: string, turn: PlannedTurn, control: AbortController) {
    const endWatch = watchSleep(() => control.abort(new Error('The device has slept')));
    try {
      const input = await prepareTurn(turn, control.signal);
      // The service must stop the last answer before it accepts another question.
      await waitUnlessAborted(Promise.allSettled([threadOf(key)?.stopping]), control.signal);
      return input;
    } finally {
      endWatch();
    }
  }

  /** Prepares a question and sends it, even if the user has left the page. */
  async function send(key: string, turn: PlannedTurn, question: Draft): Promise<void> {
    const control = new AbortController();
    chat().setPreparing(key, control);
    const preparation = () => prepare(key, turn, control);
    try {
      // A reload would interrupt the upload of the files, so let the browser warn the user.
      const hasFiles = turn.attachments.length > 0;
      const input = await (hasFiles ? withUnloadWarning(preparation) : preparation());
      // Check this after the preparation, because `watchSleep` looks at the clock once more when it ends.
      control.signal.throwIfAborted();
      await chat().ask(input, key, question);
    } catch (failure) {
      const isStoppedByUser = isAbortError(control.signal.reason);
      if (isStoppedByUser) return;
      control.abort();
      reportUnsent(failure, key, turn, question);
    } finally {
      if (threadOf(key)?.preparing === control) chat().setPreparing(key);
    }
  }

  return {
    async submit(text, origin = {}) {
      const thread = activeThread(chat());
      if (isAtWork(thread)) return;
      const turn = planTurn(thread, text, origin, kind);
      const refusal = refusalOf(turn, text, t);
      if (refusal) return void show(refusal.reason, refusal.kind);
      const { attachments, moments } = thread.draft;
      const { skill, document } = turn;
      await send(thread.key, turn, { text, attachments, moments, skill, document });
    },

    stop() {
      const thread = activeThread(chat());
      if (isAnswering(thread)) return void chat().cancelChat();
      thread.preparing?.abort();
      chat().setPreparing(thread.key);
    },
  };
}
