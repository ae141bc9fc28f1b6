import { useActiveThread } from './useActiveThread.ts';

/** Whether the thread that is shown answers, or is about to send a turn. */
export function useThreadBusy(): boolean {
  const { answering, preparing } = useActiveThread();
  return answering || preparing;
}
