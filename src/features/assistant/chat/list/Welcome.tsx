import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useAssistantCapabilities } from '#features/account/assistant/assistantCapabilities.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { ChatStandIn } from '../ChatStandIn.tsx';
import { useChatStore } from '../chatStore.ts';
import { runTask } from '../send/runTask.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { ChatHero } from './ChatHero.tsx';
import { type QuickStartTask, quickStartTasks } from './quickStartTasks.ts';
import { ThreadEmptyState } from './ThreadEmptyState.tsx';

const shownInPanel = 4;

/** What a thread shows before anything has been said in it. */
export function Welcome({ workspace }: { workspace: ChatWorkspace }) {
  const { place, sending } = workspace;
  const user = useAuthStore((auth) => auth.user);
  const capabilities = useAssistantCapabilities();
  const busy = useThreadBusy();
  const hasThreads = useChatStore(({ threadsReady }) => threadsReady);
  const hasProfile = useProfileStore(
    ({ profile, error }) => profile !== undefined || error !== undefined,
  );
  const hasRecordings = useMomentStore(hasMoments);
  if (!hasThreads || !hasProfile || hasRecordings === undefined) return <ChatStandIn />;
  const tasks = capabilities.known ? quickStartTasks(capabilities, hasRecordings) : [];
  const onTask = (task: QuickStartTask) => runTask(workspace, task);
  const onAsk = (question: string, starterId?: string) =>
    void sending.submit(question, { starterId });
  return place.kind === 'thread' ? (
    <ThreadEmptyState
      projectId={place.projectId}
      tasks={tasks}
      disabled={busy}
      onTask={onTask}
      onAsk={onAsk}
    />
  ) : (
    <ChatHero
      compact={place.kind === 'panel'}
      userName={getUserDisplayName(user)}
      tasks={tasks.slice(0, place.kind === 'panel' ? shownInPanel : undefined)}
      onTask={onTask}
      onQuestion={onAsk}
    />
  );
}
