/*
 * Builds the activity tab from one of three states: the open questionnaire, a skeleton while the
 * onboarding data is awaited, or the cards. The parent owns whether the questionnaire is open, the
 * selected topic and the sharing state, and this tab reports changes through callbacks. Finishing
 * the questionnaire closes it and reloads the data that its answers may have changed.
 */
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { ActivityHeatmapSection } from '../activity/ActivityHeatmapSection.tsx';
import { WeeklyPanel } from '../activity/WeeklyPanel.tsx';
import { AttentionFocusCard } from '../attention/AttentionFocusCard.tsx';
import { ColdStartPersonaFlow } from '../coldStart/ColdStartPersonaFlow.tsx';
import { PersonaPreviewEntry } from '../coldStart/PersonaPreviewEntry.tsx';
import { CompositionSection } from '../composition/CompositionSection.tsx';
import { PersonaCard } from '../persona/PersonaCard.tsx';
import { PersonalityRetakeButton } from '../persona/PersonalityRetakeButton.tsx';

/** Shows the user's persona, or an invitation to the questionnaire. */
function PersonaArea({ onStart }: { onStart: () => void }) {
  const user = useAuthStore((store) => store.user);
  const { onboarding, onboardingError, loadOnboarding } = useProfileStore();
  // A completed questionnaire without a personality leaves this area empty instead of inviting the
  // user again.
  return (
    <LoadedView
      loaded={{
        value: onboarding,
        error: onboardingError,
        // The result is dropped because the store delivers the new value, but the promise still
        // ends only with the request.
        reload: async () => void (await loadOnboarding()),
      }}
    >
      {({ status, personality }) =>
        status === 'completed' ? (
          personality && (
            <PersonaCard
              personality={personality}
              nickname={getUserDisplayName(user)}
              action={<PersonalityRetakeButton />}
            />
          )
        ) : (
          <PersonaPreviewEntry onStart={onStart} />
        )
      }
    </LoadedView>
  );
}

/**
 * Passed to the heatmap as the limit below which it counts the record as sparse.
 */
const fewDays = 5;

/** Shows how much the user has recorded this week and this year. */
function RecordStatsSection() {
  const { t } = useTranslation();
  const momentCount = useMomentStore((store) => store.moments.length);
  // Runs once after mounting and reads the store directly, so later changes in the store don't
  // start another load.
  useEffect(() => {
    const { moments: known, listing, loadMoments } = useMomentStore.getState();
    // A request already under way is left alone, so opening this section during one doesn't send a
    // second.
    if (known.length === 0 && !listing.loading) void loadMoments();
  }, []);
  return (
    <section
      aria-label={t('ui2.shellPages.home.statsTitle')}
      className="vl-card grid grid-cols-1 gap-8 p-4"
    >
      <WeeklyPanel compactEmpty />
      <ActivityHeatmapSection momentCount={momentCount} sparseBelow={fewDays} />
    </section>
  );
}

interface ProfileActivityTabProps {
  /** Whether the questionnaire is shown instead of everything else in this tab. */
  isColdStart: boolean;
  /**
   * Called with true to open the questionnaire, and with false when the user finishes or postpones
   * it.
   */
  onColdStart: (open: boolean) => void;
  onShare: () => void;
  /**
   * Whether the poster is open, which the questionnaire needs because it can open the poster too.
   */
  sharing: boolean;
  /** The topic that the user has selected. */
  topic?: string;
  onTopic: (topic: string) => void;
}

/** Shows the user's persona, and the purposes and topics of their conversations. */
export function ProfileActivityTab({
  isColdStart,
  onColdStart,
  onShare,
  sharing,
  topic,
  onTopic,
}: ProfileActivityTabProps) {
  const navigate = useNavigate();
  const { inWorkspace } = useFrameContext();
  const attention = useProfileStore((store) => store.profile?.recent_attention);
  const loadProfile = useProfileStore((store) => store.loadProfile);
  // False as soon as there is an error, even without data. Otherwise the skeleton would stay after
  // a failed request, and `PersonaArea` could never offer to load again.
  const isPersonaAwaited = useProfileStore(
    ({ onboarding, onboardingError }) => !onboarding && onboardingError === undefined,
  );
  const declaredTopics = useAuthStore((store) => store.user?.declared_profile?.interest_topics);

  /** The service may have created goals and todos from the answers, so load them. */
  function finish() {
    // Closes the questionnaire without waiting for the two requests, which run independently of
    // each other.
    onColdStart(false);
    void loadProfile({ force: true });
    void usePersonalizationStore.getState().refreshTodos();
  }

  // Checked before the skeleton, so that an open questionnaire, with the answers given so far,
  // isn't unmounted if the onboarding data is awaited again.
  if (isColdStart) {
    return (
      <ColdStartPersonaFlow
        onDone={finish}
        onLater={() => onColdStart(false)}
        onShare={onShare}
        sharing={sharing}
      />
    );
  }
  // Show nothing else until it is known whether the user has a persona. Without a persona, the questionnaire replaces
  // the whole tab.
  if (isPersonaAwaited) return <Skeleton className="h-[39rem] rounded-lg sm:h-82" />;
  // The persona area handles its own loading error, so the cards below it still appear when the
  // onboarding data couldn't be loaded.
  return (
    <>
      <PersonaArea onStart={() => onColdStart(true)} />
      <CompositionSection onRecord={() => void navigate(appRoutes.home)} />
      <div className="vl-card p-4">
        <AttentionFocusCard
          topics={attention?.topics ?? []}
          selectedTopic={topic}
          onSelectTopic={onTopic}
          sourceRecordCount={attention?.source_record_count}
          activeDayCount={attention?.active_day_count}
          declaredTopics={declaredTopics}
        />
      </div>
      {inWorkspace && <RecordStatsSection />}
    </>
  );
}
