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
import { containsDraft, type Draft, emptyDraft } from '../drafts/draft.ts';
import { type ChatThread, isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatPlace } from '../place.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { MomentNotReadyError, type PlannedTurn, prepareTurn, textToSend } from './prepareTurn.ts';
import { maxMoments, momentReference, turnReferences } from './turnReferences.ts';

/** What belongs to a question that the user has chosen, not typed. */
interface TurnOrigin {
  /** The moments that the question is about. They replace the moments that the user has attached. */
  moments?: MomentContext[];
  /** The id of the suggested question that the user has chosen. */
  starterId?: string;
}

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

  /** Returns the meeting that is attached to the thread. Only workspace threads have one. */
  function meetingOf(key: string): PlannedTurn['meeting'] {
    const reference = useWorkspaceMeetingStore.getState().bindings[key];
    return kind === 'thread' && reference
      ? { reference, title: meetingTitle(reference) }
      : undefined;
  }

  function planTurn(
    { key, draft }: ChatThread,
    text: string,
    { moments, starterId }: TurnOrigin,
  ): PlannedTurn {
    const { attachments, skill, document } = draft;
    if (moments)
      return {
        text: text.trim(),
        attachments,
        momentIds: moments.map(({ id }) => id),
        references: moments.map(momentReference),
      };
    const meeting = meetingOf(key);
    const meetingMomentId = momentIdOf(meeting?.reference);
    return {
      text: text.trim() || (skill ? `/${skill}` : ''),
      skill,
      document,
      attachments,
      momentIds: draft.moments.map(({ id }) => id).filter((id) => id !== meetingMomentId),
      meeting,
      references: turnReferences(draft),
      starterId,
    };
  }

  /** Returns whether a question can't be sent as it is, and shows the reason. */
  function refuse({ text, attachments, momentIds, meeting }: PlannedTurn): boolean {
    const refusal = attachments.map((file) => assetFileRules.check(file)).find(Boolean);
    if (!text) show(t('chat.contentRequired'), 'info');
    else if (refusal) show(t(refusal), 'error');
    else if (momentIds.length + (meeting ? 1 : 0) > maxMoments)
      show(t('ui2.shell.meeting.referenceLimit'), 'info');
    else return false;
    return true;
  }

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

  /** Prepares a question and sends it, even if the user has left the page. */
  async function send(key: string, turn: PlannedTurn, question: Draft): Promise<void> {
    const control = new AbortController();
    chat().setPreparing(key, control);
    try {
      const prepare = async () => {
        const endWatch = watchSleep(() => control.abort(new Error('The device has slept')));
        try {
          const input = await prepareTurn(turn, control.signal);
          // The service must stop the last answer before it accepts another question.
          await waitUnlessAborted(Promise.allSettled([threadOf(key)?.stopping]), control.signal);
          return input;
        } finally {
          endWatch();
        }
      };
      // A reload would interrupt the upload of the files, so let the browser warn the user.
      const input = await (turn.attachments.length > 0 ? withUnloadWarning(prepare) : prepare());
      control.signal.throwIfAborted();
      await chat().ask(input, key, question);
    } catch (failure) {
      // The user has stopped the question.
      if (isAbortError(control.signal.reason)) return;
      control.abort();
      const isInField = () => containsDraft(threadOf(key)?.draft ?? emptyDraft, question);
      const waits = isInField();
      const isSeen = waits && isShown() && activeThread(chat()).key === key;
      const again = async () => {
        // If the question is no longer in the text field, the user has already sent it again.
        if (!waits || isInField()) await send(key, turn, question);
      };
      showFailure(failure, threadOf(key) && !isSeen ? again : undefined);
    } finally {
      if (threadOf(key)?.preparing === control) chat().setPreparing(key);
    }
  }

  return {
    async submit(text, origin = {}) {
      const thread = activeThread(chat());
      if (isAnswering(thread) || thread.preparing) return;
      const turn = planTurn(thread, text, origin);
      // Check the length with the marker of the attached document, too.
      if ([text, textToSend(turn)].some(isChatInputTooLong)) {
        show(t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT }), 'info');
        return;
      }
      if (refuse(turn)) return;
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
