import { useChatStore } from '../chatStore.ts';
import type { NextQuestion } from '../threads/nextQuestion.ts';
import { activeThread } from '../threads/threadLists.ts';

/** Returns the next question of the thread that is shown, with its text and attachments. */
export const useNextQuestion = (): NextQuestion =>
  useChatStore((state) => activeThread(state).next);

export const nextQuestion = (): NextQuestion => activeThread(useChatStore.getState()).next;

type Changes = Parameters<ReturnType<typeof useChatStore.getState>['changeNext']>[1];

export function changeNextQuestion(changes: Changes): void {
  const state = useChatStore.getState();
  state.changeNext(activeThread(state).key, changes);
}
