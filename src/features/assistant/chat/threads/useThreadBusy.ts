import { useStore } from 'zustand';
import { useActiveThread } from './useActiveThread.ts';
import type { ChatWorkspace } from '../workspace.ts';

/** Whether the thread that is shown answers, or is about to send a turn. */
export function useThreadBusy({ activity }: ChatWorkspace): boolean {
  const { key, chatting } = useActiveThread();
  const preparing = useStore(activity, (now) => key in now.preparing);
  return chatting || preparing;
}
