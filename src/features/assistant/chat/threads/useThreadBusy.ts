import { useThreadActivity } from '../threadActivity.ts';
import { useActiveThread } from './useActiveThread.ts';

/** Whether the thread that is shown answers, or is about to send a turn. */
export function useThreadBusy(): boolean {
  const { key, answering } = useActiveThread();
  const preparing = useThreadActivity((now) => key in now.preparing);
  return answering || preparing;
}
