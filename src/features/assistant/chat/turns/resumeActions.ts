import { isStillWanted } from '#base/isStillWanted.ts';
import { t } from '#i18n/texts.ts';
import { type ChatThread, isAnswering, newChatThread } from '../threads/thread.ts';
import { isUnused } from '../threads/threadLists.ts';
import type { Threads } from '../threads/threads.ts';
import { titleFrom, type turnActions, userMessage } from './turnActions.ts';
import {
  firstTurnsUnderWay,
  forgetTurn,
  rememberTurn,
  type TurnUnderWay,
  turnUnderWay,
} from './turnsUnderWay.ts';

/** Creates the functions that continue with the questions that a reload of the page has interrupted. */
export function resumeActions(
  { set, get, find, change, removeSent }: Threads,
  { send }: Pick<ReturnType<typeof turnActions>, 'send'>,
) {
  /** Resumes a turn, or shows its earlier failure. `isStored` tells whether the service has stored the question. */
  function resumeTurn(key: string, turn: TurnUnderWay, isStored: boolean): void {
    const { idempotencyKey, input, rememberedAt = 0 } = turn;
    // The window may have been closed for days, so don't send the question without the user.
    const isLate = !isStored && !isStillWanted('continue', rememberedAt);
    const unsentFailure = {
      message: t('ui2.threadView.turn.sendFailed'),
      remedy: 'retry',
    } as const;
    const failure = turn.failure ?? (isLate ? unsentFailure : undefined);
    const thread = find(key)!;
    const question = userMessage(idempotencyKey, input);
    removeSent(key, question.text);
    change(key, { unreceivedText: isStored ? undefined : question.text });
    const messages = isStored ? thread.messages : [...thread.messages, question];
    if (!failure) return void send(key, input, idempotencyKey, messages);
    change(key, {
      turn: { state: 'failed', input, idempotencyKey },
      failure,
      title: thread.title || titleFrom(input),
      messages,
    });
    // Store the turn with the thread's new key, so that the next question in this thread replaces it.
    rememberTurn({ ...turn, failure, threadKey: key });
  }

  /** Resumes the first question of a thread if the page was reloaded before the service had confirmed it. */
  function resumeFirstQuestion(turn: TurnUnderWay): void {
    const { threads, activeKey } = get();
    const isShown = threads.some(({ messages }) =>
      messages.some(({ id }) => id === turn.idempotencyKey),
    );
    if (isShown) return;
    const { project_id: projectId } = turn.input;
    const active = find(activeKey);
    const isFree = active && isUnused(active) && active.projectId === projectId;
    const thread = isFree ? active : newChatThread(projectId);
    set({ threads: [thread, ...threads.filter(({ key }) => key !== thread.key)] });
    resumeTurn(thread.key, turn, false);
  }

  return {
    resumeFirstQuestions: (): void => firstTurnsUnderWay().forEach(resumeFirstQuestion),

    /** Resumes the last turn of a thread whose messages have been loaded. */
    resumeThread(thread: ChatThread): void {
      const { key, threadId, messages } = thread;
      const turn = threadId && turnUnderWay(threadId);
      if (!turn || isAnswering(thread)) return;
      const question = messages.findLast(
        ({ id, role, text }) =>
          role === 'user' &&
          (id === turn.idempotencyKey || text === turn.input.display_text.trim()),
      );
      const isAnswered = question !== undefined && question !== messages.at(-1);
      if (!isAnswered) return resumeTurn(key, turn, question !== undefined);
      forgetTurn(turn.idempotencyKey);
      removeSent(key, question.text);
    },
  };
}
