/*
 * Reads and changes the draft of the active thread. The hook renders again when the draft changes,
 * while the two functions look up the thread at each call.
 */
import { useChatStore } from '../chatStore.ts';
import type { Draft } from '../drafts/draft.ts';
import { activeThread } from '../threads/threadLists.ts';

export const useShownDraft = (): Draft => useChatStore((state) => activeThread(state).draft);

export const shownDraft = (): Draft => activeThread(useChatStore.getState()).draft;

type Changes = Parameters<ReturnType<typeof useChatStore.getState>['changeDraft']>[1];

export function changeShownDraft(changes: Changes): void {
  const state = useChatStore.getState();
  state.changeDraft(activeThread(state).key, changes);
}
