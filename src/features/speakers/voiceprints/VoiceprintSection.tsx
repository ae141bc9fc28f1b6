import { useEffect, useState } from 'react';
import { Navigate, useSearchParams } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { PlusIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useVoiceprintStore } from './store.ts';
import { VoiceprintRows } from './VoiceprintRows.tsx';
import type { VoiceprintTask } from './VoiceprintSheets.tsx';

/**
 * Calls `onAsked` if the URL requests a new voiceprint, and removes that parameter, so that the sheet opens only once.
 */
function useNewVoiceprintLink(onAsked: () => void): void {
  const [query, setQuery] = useSearchParams();
  const isAsked = query.get('voiceprint') === 'new';
  const [wasAsked, setWasAsked] = useState(false);
  if (isAsked !== wasAsked) {
    setWasAsked(isAsked);
    if (isAsked) onAsked();
  }
  useEffect(() => {
    if (!isAsked) return;
    const withoutIt = (now: URLSearchParams) => {
      now.delete('voiceprint');
      return now;
    };
    setQuery(withoutIt, { replace: true });
  }, [isAsked, setQuery]);
}

/** Loads the voiceprints when the section opens, and whenever the user returns to the page. */
function useFreshVoiceprints() {
  const { items, error, load } = useVoiceprintStore();
  const reload = () => load({ force: true });
  const { loading } = useLoaded('voiceprints', reload);
  useRevalidation(reload, { canRefresh: isNobodyWriting });
  // Don't show an empty list that was loaded earlier, because another device may have added a voiceprint.
  const value = loading && items?.length === 0 ? undefined : (items ?? undefined);
  return { value, loading, error, reload };
}

function VoiceprintList() {
  const { t } = useTranslation();
  const loaded = useFreshVoiceprints();
  const [expandedId, setExpandedId] = useState<string>();
  const [task, setTask] = useState<VoiceprintTask>();
  const create = () => setTask({ kind: 'source' });
  useNewVoiceprintLink(create);
  return (
    <PageSection
      title={t('settings.voiceprint')}
      action={
        <Button variant="secondary" size="sm" onClick={create}>
          <PlusIcon size={16} />
          {t('settings.vpCreate')}
        </Button>
      }
    >
      <VoiceprintRows
        loaded={loaded}
        expandedId={expandedId}
        onToggle={(id) => setExpandedId(id === expandedId ? undefined : id)}
        task={task}
        onTask={setTask}
      />
    </PageSection>
  );
}

function SingleVoiceprint({ featureId }: { featureId: string }) {
  const loaded = useFreshVoiceprints();
  const [task, setTask] = useState<VoiceprintTask>();
  const voiceprint = loaded.value?.find(({ feature_id }) => feature_id === featureId);
  if (!voiceprint && !loaded.loading && loaded.error === undefined)
    return <Navigate to={appRoutes.settingsRecording} replace />;
  return (
    <PageSection>
      <VoiceprintRows
        loaded={{ ...loaded, value: voiceprint && [voiceprint] }}
        expandedId={featureId}
        task={task}
        onTask={setTask}
      />
    </PageSection>
  );
}

/** Lists the user's voiceprints, or shows only the voiceprint with the given id. */
export const VoiceprintSection = ({ featureId }: { featureId?: string }) =>
  featureId === undefined ? <VoiceprintList /> : <SingleVoiceprint featureId={featureId} />;
