import { useEffect, useState } from 'react';
import { Navigate, useSearchParams } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { AudioLinesIcon, PlusIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { SampleSourceSheet } from '../library/SampleSourceSheet.tsx';
import { useSamplePreview } from '../library/useSamplePreview.ts';
import { useVoiceprintChanges } from '../library/useVoiceprintChanges.ts';
import { VoiceprintMergeSheet } from '../library/VoiceprintMergeSheet.tsx';
import { VoiceprintRow } from '../library/VoiceprintRow.tsx';
import { type VoiceUpload, VoiceprintUploadSheet } from '../library/VoiceprintUploadSheet.tsx';
import { useRelations } from '../useRelations.ts';
import { voiceprintApi } from './api.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { RegisteredVoiceprint } from './recorder/registerSample.ts';
import { hasSelfVoiceprint } from './selfVoiceprint.ts';
import { voiceprintName } from './voiceprintName.ts';
import { useVoiceprintStore } from './store.ts';
import { VoiceprintRecorder } from './VoiceprintRecorder.tsx';

/** Action for which a sheet is open. */
type Task =
  | { kind: 'source' | 'record'; target?: Voiceprint }
  | ({ kind: 'upload' } & VoiceUpload)
  | { kind: 'merge'; target: Voiceprint };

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

/** Lists the user's voiceprints, or shows only the voiceprint with the given id. */
export function VoiceprintSection({ featureId }: { featureId?: string }) {
  const { t } = useTranslation();
  const showToast = useToast();
  const [confirm, confirmDialog] = useConfirm();
  const { items, error, load, upsert } = useVoiceprintStore();
  const refresh = useLoaded(featureId ?? '', () => load({ force: true }));
  useRevalidation(() => load({ force: true }), { canRefresh: isNobodyWriting });
  const relations = useRelations();
  const capabilities = useLoaded('capabilities', (signal) =>
    voiceprintApi.getVoiceprintReviewCapabilities(signal),
  );
  const changes = useVoiceprintChanges();
  const preview = useSamplePreview();
  const [expandedId, setExpandedId] = useState<string>();
  const [task, setTask] = useState<Task>();
  const close = () => setTask(undefined);
  useNewVoiceprintLink(() => setTask({ kind: 'source' }));

  const isDetail = featureId !== undefined;
  const shown = items?.filter(({ feature_id }) => !isDetail || feature_id === featureId) ?? [];
  const isRefreshed = !refresh.loading;
  const hasOwn = hasSelfVoiceprint(items);
  if (isDetail && isRefreshed && error === undefined && shown.length === 0)
    return <Navigate to={appRoutes.settingsRecording} replace />;

  function keep(voiceprint: RegisteredVoiceprint, target?: Voiceprint): void {
    upsert(voiceprint);
    const isMerged = target !== undefined || voiceprint.registration_outcome === 'merged';
    showToast(t(isMerged ? 'settings.vpMerged' : 'settings.vpRegistered'), 'success');
    close();
  }

  function list() {
    if (shown.length === 0)
      return <EmptyState compact icon={AudioLinesIcon} title={t('settings.vpEmpty')} />;
    return (
      <ul className="vl-card divide-y divide-line" aria-label={t('settings.voiceprint')}>
        {shown.map((voiceprint) => {
          const { feature_id: id } = voiceprint;
          const isExpanded = isDetail || expandedId === id;
          return (
            <VoiceprintRow
              key={id}
              voiceprint={voiceprint}
              expanded={isExpanded}
              onToggle={
                isDetail
                  ? undefined
                  : () => {
                      preview.stop();
                      setExpandedId(isExpanded ? undefined : id);
                    }
              }
              relations={relations.error === undefined ? relations.value : undefined}
              changes={changes}
              preview={preview}
              confirm={confirm}
              onAddSample={() => setTask({ kind: 'source', target: voiceprint })}
              onMerge={
                capabilities.value?.merge_supported
                  ? () => setTask({ kind: 'merge', target: voiceprint })
                  : undefined
              }
            />
          );
        })}
      </ul>
    );
  }

  const recorded = task?.kind === 'record' ? task : undefined;
  return (
    <PageSection
      title={isDetail ? undefined : t('settings.voiceprint')}
      action={
        !isDetail && (
          <Button variant="secondary" size="sm" onClick={() => setTask({ kind: 'source' })}>
            <PlusIcon size={16} />
            {t('settings.vpCreate')}
          </Button>
        )
      }
    >
      {error === undefined && relations.error !== undefined && (
        <LoadFailedView variant="inline" cause={relations.error} onRetry={relations.reload} />
      )}
      <LoadedView
        loaded={{
          value: shown.length === 0 && (isDetail || !isRefreshed) ? undefined : items,
          error,
          reload: () => load({ force: true }),
        }}
        placeholder={<Skeleton variant="rows" rows={2} />}
      >
        {list}
      </LoadedView>
      {confirmDialog}
      <SampleSourceSheet
        open={task?.kind === 'source'}
        isAddition={task?.kind === 'source' && task.target !== undefined}
        onClose={close}
        onRecord={() => setTask((now) => now && { ...now, kind: 'record' })}
        onUpload={(file) =>
          setTask((now) =>
            now?.kind === 'source' ? { kind: 'upload', target: now.target, file } : now,
          )
        }
      />
      <FloatingSheet
        open={recorded !== undefined}
        onClose={close}
        title={
          recorded?.target
            ? t('settings.vpMergeTitle', { name: voiceprintName(recorded.target) })
            : t('settings.addVoiceprint')
        }
        width="min(32rem, 100%)"
      >
        {recorded && (
          <VoiceprintRecorder
            key={recorded.target?.feature_id ?? `create-${hasOwn}`}
            mergeTarget={recorded.target}
            defaultSubject={hasOwn ? 'other' : 'self'}
            subjectLocked={hasOwn}
            onRegistered={(voiceprint) => keep(voiceprint, recorded.target)}
          />
        )}
      </FloatingSheet>
      <VoiceprintUploadSheet
        upload={task?.kind === 'upload' ? task : undefined}
        relations={relations.value ?? []}
        isForOthers={hasOwn}
        onClose={close}
        onSaved={(voiceprint) => keep(voiceprint, task?.target)}
      />
      <VoiceprintMergeSheet
        voiceprint={task?.kind === 'merge' ? task.target : undefined}
        changes={changes}
        onStart={preview.stop}
        onClose={close}
      />
    </PageSection>
  );
}
