import { useNavigate } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { ColdStartPersonaFlow } from '../coldStart/ColdStartPersonaFlow.tsx';
import { CompositionSection } from '../composition/CompositionSection.tsx';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { AttentionFocusCard } from '../attention/AttentionFocusCard.tsx';
import { PersonaArea } from './PersonaArea.tsx';
import { RecordStatsSection } from './RecordStatsSection.tsx';

interface ProfileActivityTabProps {
  /** The questions of the persona take the place of all else. */
  isColdStart: boolean;
  onColdStart: (open: boolean) => void;
  onShare: () => void;
  sharing: boolean;
  /** Of those on the user's mind, the one that was last looked into. */
  topic?: string;
  onTopic: (topic: string) => void;
}

/** Who the user is, judging by what was said and done. */
export function ProfileActivityTab({
  isColdStart,
  onColdStart,
  onShare,
  sharing,
  topic,
  onTopic,
}: ProfileActivityTabProps) {
  const navigate = useNavigate();
  const { inWorkspace } = useSurroundings();
  const attention = useProfileStore((store) => store.profile?.recent_attention);
  const loadProfile = useProfileStore((store) => store.loadProfile);
  const declaredTopics = useAuthStore((store) => store.user?.declared_profile?.interest_topics);

  /** The answers may have made goals and todos. */
  function finish() {
    onColdStart(false);
    void loadProfile({ force: true });
    void usePersonalizationStore.getState().refreshTodos();
  }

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
