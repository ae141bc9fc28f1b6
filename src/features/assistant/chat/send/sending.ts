import { waitUnlessAborted } from '#base/abortable.ts';
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import type { Translate } from '#i18n/texts.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import { useChatStore } from '../chatStore.ts';
import type { Draft } from '../drafts/draft.ts';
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
}

/** Creates the functions that send a question, and that stop it while it is being prepared or answered. */
export function createSending({ kind }: ChatPlace, { show, report, t }: Feedback): Sending {
  const chat = useChatStore.getState;
  const threadOf = (key: string) => chat().threads.find((thread) => thread.key === key);

  function showFailure(failure: unknown): void {
    if (failure instanceof MomentNotReadyError) show(t('chat.referenceNotReady'), 'error');
    else if (failure instanceof MeetingNotReadyError) show(t('ui2.shell.meeting.notReady'), 'info');
    // An attached moment was deleted, or is no longer shared with the user.
    else if (isNotFoundError(failure)) show(t('chat.referenceGone'), 'error');
    else report(failure, { fallback: t('ui2.threadView.turn.sendFailed') });
  }

  /** Returns a question as the service expects it. */
  async function prepare(key: string, turn: PlannedTurn, signal: AbortSignal) {
    const input = await prepareTurn(turn, signal);
    // The service must stop the last answer before it accepts another question.
    await waitUnlessAborted(Promise.allSettled([threadOf(key)?.stopping]), signal);
    return input;
  }

  /** Prepares a question and sends it, even if the user has left the page. */
  async function send(key: string, turn: PlannedTurn, question: Draft): Promise<void> {
    const control = new AbortController();
    chat().setPreparing(key, control);
    const preparation = () => prepare(key, turn, control.signal);
    try {
      // A reload would interrupt the upload of the files, so let the browser warn the user.
      const hasFiles = turn.attachments.length > 0;
      const input = await (hasFiles ? withUnloadWarning(preparation) : preparation());
      await chat().ask(input, key, question);
    } catch (failure) {
      // The user has stopped the preparation.
      if (control.signal.aborted) return;
      control.abort();
      showFailure(failure);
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
