import { useActiveThread } from './useActiveThread.ts';

/** Whether a question is being prepared or answered in the active thread. */
export function useThreadBusy(): boolean {
  const { answering, preparing } = useActiveThread();
  return answering || preparing;
}
