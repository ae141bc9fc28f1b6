import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ReportFailure } from '#ui/toast/useErrorToast.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import { draftOf, useDraftStore } from '../drafts.ts';
import { CHAT_INPUT_LIMIT, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import { MeetingNotReadyError, momentIdOf } from '../meeting/meetingReference.ts';
import { meetingTitle } from '../meeting/meetingTitle.ts';
import { useChatStore } from '../chatStore.ts';
import { isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatPlace, Sending, TurnInput, TurnTask } from '../workspace.ts';
import { useThreadActivity } from '../threadActivity.ts';
import { inputOf, useTurnInputs } from '../turnInputs.ts';
import { MomentNotReadyError, type PlannedTurn, prepareTurn, textToSend } from './prepareTurn.ts';
import { maxMoments, momentReference, turnReferences } from './turnReferences.ts';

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
  const preparing = () => useThreadActivity.getState().preparing;
  const threadOf = (key: string) => chat().threads.find((thread) => thread.key === key);

  function setPreparing(key: string, control?: AbortController): void {
    const { [key]: _before, ...others } = preparing();
    useThreadActivity.setState({ preparing: control ? { ...others, [key]: control } : others });
  }

  /** The meeting that the thread is about, where threads have one. */
  function meetingOf(key: string): PlannedTurn['meeting'] {
    const reference = useWorkspaceMeetingStore.getState().bindings[key];
    return kind === 'thread' && reference
      ? { reference, title: meetingTitle(reference) }
      : undefined;
  }

  function planTurn(key: string, text: string, { moments, starterId }: TurnTask): PlannedTurn {
    const prepared = inputOf(key);
    const { attachments, skill, document } = prepared;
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
      momentIds: prepared.moments.map(({ id }) => id).filter((id) => id !== heldMoment),
      meeting,
      references: turnReferences(prepared),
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

  /** Whether the user has a turn still before them. */
  function isInField(key: string, text: string, sent: TurnInput): boolean {
    const thread = activeThread(chat());
    const now = inputOf(key);
    return (
      isShown() &&
      thread.key === key &&
      draftOf(thread).includes(text) &&
      sent.attachments.every((file) => now.attachments.includes(file)) &&
      sent.moments.every((moment) => now.moments.includes(moment)) &&
      sent.document === now.document &&
      sent.skill === now.skill
    );
  }

  function tellFailure(failure: unknown, again?: () => Promise<void>): void {
    if (failure instanceof MomentNotReadyError) show(t('chat.referenceNotReady'), 'error');
    else if (failure instanceof MeetingNotReadyError) show(t('ui2.shell.meeting.notReady'), 'info');
    else {
      const action = again && { label: t('common.retry'), onClick: again };
      report(failure, { fallback: t('ui2.threadView.turn.sendFailed'), action });
    }
  }

  /** Empties the composer, but not of what the user has added since the turn went off. */
  function clearInput(key: string, text: string, turn: PlannedTurn, sent: TurnInput): void {
    const thread = threadOf(key);
    if (!thread) return;
    if (draftOf(thread) === text) useDraftStore.getState().sendDraft(thread);
    useTurnInputs.getState().changeInput(thread, (now) => ({
      attachments: now.attachments.filter((file) => !sent.attachments.includes(file)),
      moments: now.moments.filter((moment) => !sent.moments.includes(moment)),
      skill: now.skill === turn.skill ? undefined : now.skill,
      document: now.document === turn.document ? undefined : now.document,
    }));
  }

  /** Makes a turn ready and asks it, also when the user has left the page meanwhile. */
  async function send(key: string, text: string, turn: PlannedTurn, sent: TurnInput) {
    const control = new AbortController();
    setPreparing(key, control);
    try {
      const prepare = () => prepareTurn(turn, control.signal);
      // A page that is loaded again would have to send its files anew.
      const chatInput = await (turn.attachments.length > 0
        ? withUnloadWarning(prepare)
        : prepare());
      // The user has approved or continued something meanwhile: the words wait in their place.
      const now = threadOf(key);
      if (now && isAnswering(now)) return;
      clearInput(key, text, turn, sent);
      setPreparing(key);
      await chat().ask(chatInput, key);
    } catch (failure) {
      if (control.signal.aborted) return;
      control.abort();
      const again = () => send(key, text, turn, sent);
      const isOffered = threadOf(key) && !isInField(key, text, sent);
      tellFailure(failure, isOffered ? again : undefined);
    } finally {
      if (preparing()[key] === control) setPreparing(key);
    }
  }

  return {
    async submit(text, task = {}) {
      const thread = activeThread(chat());
      const { key } = thread;
      if (isAnswering(thread) || preparing()[key]) return;
      const turn = planTurn(key, text, task);
      // The name of a file counts, too.
      if ([text, textToSend(turn)].some(isChatInputTooLong)) {
        show(t('chatInputLimit.tooLong', { limit: CHAT_INPUT_LIMIT }), 'info');
        return;
      }
      if (refuse(turn)) return;
      await send(key, text, turn, inputOf(key));
    },

    stop() {
      const thread = activeThread(chat());
      const { key } = thread;
      if (isAnswering(thread)) return void chat().cancelChat();
      preparing()[key]?.abort();
      setPreparing(key);
    },
  };
}
