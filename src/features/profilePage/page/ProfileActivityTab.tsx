import { useNavigate } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { CompositionSection } from '#features/profile/composition/CompositionSection.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { AttentionFocusCard } from '../attention/AttentionFocusCard.tsx';
import { RecordStatsSection } from './RecordStatsSection.tsx';

/** Who the user is, judging by what was said and done. */
export function ProfileActivityTab() {
  const navigate = useNavigate();
  const { inWorkspace } = useSurroundings();
  const attention = useProfileStore((store) => store.profile?.recent_attention);
  const declaredTopics = useAuthStore((store) => store.user?.declared_profile?.interest_topics);
  return (
    <>
      <CompositionSection onRecord={() => void navigate(appRoutes.home)} />
      <AttentionFocusCard
        topics={attention?.topics ?? []}
        sourceRecordCount={attention?.source_record_count}
        activeDayCount={attention?.active_day_count}
        declaredTopics={declaredTopics}
      />
      {inWorkspace && <RecordStatsSection />}
    </>
  );
}
