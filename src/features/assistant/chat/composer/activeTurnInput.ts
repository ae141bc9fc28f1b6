import { useChatStore } from '../chatStore.ts';
import { activeThread } from '../threads/threadLists.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { useTurnInputs } from '../turnInputs.ts';
import { noInput, type TurnInput } from '../workspace.ts';

/** What the user has added to the next question of the thread that is shown. */
export function useTurnInput(): TurnInput {
  const { key } = useActiveThread();
  return useTurnInputs(({ inputs }) => inputs[key] ?? noInput);
}

type InputChange = Parameters<ReturnType<typeof useTurnInputs.getState>['changeInput']>[1];

export const changeTurnInput = (change: InputChange): void =>
  useTurnInputs.getState().changeInput(activeThread(useChatStore.getState()), change);
