/*
 * Chooses what an empty thread shows and connects it to the actions of the workspace. Welcome
 * first waits for the threads, the profile and the recordings, then works out the quick starts and
 * renders ThreadEmptyState for a workspace thread or ChatHero elsewhere. Picks come back through
 * two handlers: quick starts run against the workspace, and questions are submitted with their
 * starter id. The components below it get all of this as props, so the waiting and the choice stay
 * in one place.
 */
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { QuendrelCube } from '#ui/brand/QuendrelCube.tsx';
import { WandSparklesIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { ChatStandIn } from '../ChatStandIn.tsx';
import { useChatStore } from '../chatStore.ts';
import { runQuickStart } from '../send/runQuickStart.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { type QuickStart, offeredQuickStarts } from './quickStarts.ts';
import { StarterQuestions } from './StarterQuestions.tsx';
import { ThreadEmptyState } from './ThreadEmptyState.tsx';

interface ChatHeroProps {
  compact: boolean;
  userName: string;
  quickStarts: QuickStart[];
  onQuickStart: (quickStart: QuickStart) => void;
  onQuestion: (question: string, starterId: string) => void;
}

/**
 * Used directly in compact mode and as the fallback of the skin slot otherwise.
 */
const art = <QuendrelCube className="size-19" phase={23} />;

/** Greets the user in a thread without messages, on the chat page or in a panel. */
function ChatHero({ compact, userName, quickStarts, onQuickStart, onQuestion }: ChatHeroProps) {
  const { t } = useTranslation();
  // Without the trim, a name of spaces would count as a name and leave a gap in the heading.
  const name = userName.trim();
  return (
    <div className="vl-chat-welcome">
      {compact ? art : <SkinSlot name="empty.chat" size={120} fallback={art} />}
      <h1 className="text-center text-2xl font-semibold text-balance">
        {name ? t('chat.heroTitleNamed', { name }) : t('chat.heroTitle')}
      </h1>
      <StarterQuestions onPick={onQuestion} />
      {quickStarts.length > 0 && (
        <QuickStarts quickStarts={quickStarts} stacked={compact} onPick={onQuickStart} />
      )}
    </div>
  );
}

/**
 * The caller leaves this list out when there are no quick starts, because the heading would be
 * shown regardless.
 */
interface QuickStartsProps {
  quickStarts: QuickStart[];
  onPick: (quickStart: QuickStart) => void;
  /** Shows the tasks in one column and without hints. */
  stacked?: boolean;
}

/** Lists tasks with which the user can begin a thread. */
function QuickStarts({ quickStarts, onPick, stacked = false }: QuickStartsProps) {
  const { t } = useTranslation();
  // Label and hint are looked up by the key of the quick start, so a new one needs a text for its
  // key and another with `Hint` at the end.
  const title = t('assistant.quickStart.title');
  return (
    <section aria-label={title} className="grid w-full gap-2">
      <h2 className="flex items-center gap-1.5 px-1 text-xs text-muted">
        <WandSparklesIcon size={13} />
        {title}
      </h2>
      <div className={stacked ? 'grid gap-1.5' : 'grid gap-2 sm:grid-cols-2'}>
        {quickStarts.map((quickStart) => (
          <button
            key={quickStart.key}
            type="button"
            data-task={quickStart.key}
            className="vl-chat-suggestion"
            onClick={() => onPick(quickStart)}
          >
            <quickStart.icon size={17} className="mt-0.5 shrink-0 text-accent" />
            <span className="grid min-w-0">
              <span className="font-medium">{t(`assistant.quickStart.${quickStart.key}`)}</span>
              {!stacked && (
                <span className="text-xs text-muted">
                  {t(`assistant.quickStart.${quickStart.key}Hint`)}
                </span>
              )}
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}

/**
 * With six quick starts on offer, a panel shows the first four, so their order decides which ones
 * are dropped. Elsewhere the end of the slice is undefined, which keeps the whole list.
 */
const shownInPanel = 4;

/** Fills a thread that has no messages yet with a greeting and suggestions. */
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
  // Unknown capabilities don't hold up the greeting. The list is just empty until they are known,
  // and both layouts then leave out the quick starts.
  const quickStarts = capabilities.known ? offeredQuickStarts(capabilities, hasRecordings) : [];
  const onQuickStart = (quickStart: QuickStart) => runQuickStart(workspace, quickStart);
  // The starter id is optional so that one handler serves starter questions, which have an id, and
  // project prompts, which don't.
  const onAsk = (question: string, starterId?: string) =>
    void sending.submit(question, { starterId });
  // Only the workspace thread gets `busy` to disable its suggestions; ChatHero has no such prop.
  return place.kind === 'thread' ? (
    <ThreadEmptyState
      projectId={place.projectId}
      quickStarts={quickStarts}
      disabled={busy}
      onQuickStart={onQuickStart}
      onAsk={onAsk}
    />
  ) : (
    <ChatHero
      compact={place.kind === 'panel'}
      userName={getUserDisplayName(user)}
      quickStarts={quickStarts.slice(0, place.kind === 'panel' ? shownInPanel : undefined)}
      onQuickStart={onQuickStart}
      onQuestion={onAsk}
    />
  );
}
