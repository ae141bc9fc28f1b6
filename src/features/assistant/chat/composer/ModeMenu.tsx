import { executionModeOf } from '../chatState.ts';
import { useChatStore } from '../chatStore.ts';
import { isAtWork } from '../threads/thread.ts';
import { ExecutionModeMenu } from './ExecutionModeMenu.tsx';

/** Shows and changes the execution mode of the user's questions, except while the assistant is answering. */
export function ModeMenu() {
  const mode = useChatStore(executionModeOf);
  const isLocked = useChatStore(({ threads }) => threads.some(isAtWork));
  const { setExecutionMode } = useChatStore.getState();
  return <ExecutionModeMenu value={mode} disabled={isLocked} onChange={setExecutionMode} />;
}
