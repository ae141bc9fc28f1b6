import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { QuendrelCube } from '#ui/brand/QuendrelCube.tsx';
import { WandSparklesIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { ChatStandIn } from '../ChatStandIn.tsx';
import { useChatStore } from '../chatStore.ts';
import { runTask } from '../send/runTask.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { type QuickStartTask, quickStartTasks } from './quickStartTasks.ts';
import { StarterQuestions } from './StarterQuestions.tsx';
import { ThreadEmptyState } from './ThreadEmptyState.tsx';

interface ChatHeroProps {
  compact: boolean;
  userName: string;
  tasks: QuickStartTask[];
  onTask: (task: QuickStartTask) => void;
  onQuestion: (question: string, starterId: string) => void;
}

const art = <QuendrelCube className="size-19" phase={23} />;

/** Welcomes the user to a thread in which nothing has been said. */
function ChatHero({ compact, userName, tasks, onTask, onQuestion }: ChatHeroProps) {
  const { t } = useTranslation();
  const name = userName.trim();
  return (
    <div className="vl-chat-welcome">
      {compact ? art : <SkinSlot name="empty.chat" size={120} fallback={art} />}
      <h1 className="text-center text-2xl font-semibold text-balance">
        {name ? t('chat.heroTitleNamed', { name }) : t('chat.heroTitle')}
      </h1>
      <StarterQuestions onPick={onQuestion} />
      {tasks.length > 0 && <QuickStartTasks tasks={tasks} stacked={compact} onPick={onTask} />}
    </div>
  );
}

interface QuickStartTasksProps {
  tasks: QuickStartTask[];
  onPick: (task: QuickStartTask) => void;
  /** One below the other, without hints. */
  stacked?: boolean;
}

/** What a new conversation may begin with. */
function QuickStartTasks({ tasks, onPick, stacked = false }: QuickStartTasksProps) {
  const { t } = useTranslation();
  const title = t('assistant.quickStart.title');
  return (
    <section aria-label={title} className="grid w-full gap-2">
      <h2 className="flex items-center gap-1.5 px-1 text-xs text-muted">
        <WandSparklesIcon size={13} />
        {title}
      </h2>
      <div className={stacked ? 'grid gap-1.5' : 'grid gap-2 sm:grid-cols-2'}>
        {tasks.map((task) => (
          <button
            key={task.key}
            type="button"
            data-task={task.key}
            className="vl-chat-suggestion"
            onClick={() => onPick(task)}
          >
            <task.icon size={17} className="mt-0.5 shrink-0 text-accent" />
            <span className="grid min-w-0">
              <span className="font-medium">{t(`assistant.quickStart.${task.key}`)}</span>
              {!stacked && (
                <span className="text-xs text-muted">
                  {t(`assistant.quickStart.${task.key}Hint`)}
                </span>
              )}
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}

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
