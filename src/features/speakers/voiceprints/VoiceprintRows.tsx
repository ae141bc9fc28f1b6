/*
 * Draws one row for each loaded voiceprint and connects the rows with the sheets below them. A row
 * doesn't open a sheet itself: it reports a task through `onTask`, the caller stores it, and it
 * comes back as `task` for `VoiceprintSheets`. Changes, sample playback and the confirm dialog
 * exist once here and are shared by the rows.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { type Loaded, useLoaded } from '#ui/status/useLoaded.ts';
import { useSamplePreview } from '../library/useSamplePreview.ts';
import { useVoiceprintChanges } from '../library/useVoiceprintChanges.ts';
import { VoiceprintRow } from '../library/VoiceprintRow.tsx';
import { useRelations } from '../useRelations.ts';
import { voiceprintApi } from './api.ts';
import { VoiceprintSheets, type VoiceprintTask } from './VoiceprintSheets.tsx';

interface VoiceprintRowsProps {
  /**
   * Only these three fields are needed, so a caller can pass a list that it has built itself, such
   * as one with a single voiceprint.
   */
  loaded: Pick<Loaded<Voiceprint[]>, 'value' | 'error' | 'reload'>;
  /**
   * At most one row is expanded. Undefined means that none is.
   */
  expandedId?: string;
  /** Undefined if the user can't collapse the rows. */
  onToggle?: (featureId: string) => void;
  /**
   * Held by the caller, so that a button outside the rows can start a task too.
   */
  task?: VoiceprintTask;
  onTask: (task?: VoiceprintTask) => void;
}

/** Lists voiceprints, with the sheets in which the user changes them. */
export function VoiceprintRows({
  loaded,
  expandedId,
  onToggle,
  task,
  onTask,
}: VoiceprintRowsProps) {
  const { t } = useTranslation();
  const relations = useRelations();
  // Merging is offered only once the service has confirmed that it supports it. While this loads,
  // or if it fails, the rows have no merge action.
  const capabilities = useLoaded('capabilities', (signal) =>
    voiceprintApi.getVoiceprintReviewCapabilities(signal),
  );
  const changes = useVoiceprintChanges();
  const preview = useSamplePreview();
  const [confirm, confirmDialog] = useConfirm();

  // Stops the sample first, so that it doesn't play on while its row is collapsed.
  function toggle(featureId: string): void {
    preview.stop();
    onToggle?.(featureId);
  }

  // After a failure the row gets undefined for the relations and not an empty list, so that it can
  // tell unknown people from none. Without `onToggle` the row gets no toggle function either.
  const rowOf = (voiceprint: Voiceprint) => (
    <VoiceprintRow
      key={voiceprint.feature_id}
      voiceprint={voiceprint}
      expanded={voiceprint.feature_id === expandedId}
      onToggle={onToggle && (() => toggle(voiceprint.feature_id))}
      relations={relations.error === undefined ? relations.value : undefined}
      changes={changes}
      preview={preview}
      confirm={confirm}
      onAddSample={() => onTask({ kind: 'source', target: voiceprint })}
      onMerge={
        capabilities.value?.merge_supported
          ? () => onTask({ kind: 'merge', target: voiceprint })
          : undefined
      }
    />
  );

  // The failure to load relations is shown only if the voiceprints themselves have loaded, to
  // avoid two errors at once. Its retry reloads just the relations. The rows stay visible
  // meanwhile.
  return (
    <>
      {loaded.error === undefined && relations.error !== undefined && (
        <LoadFailedView variant="inline" cause={relations.error} onRetry={relations.reload} />
      )}
      <LoadedView loaded={loaded} placeholder={<Skeleton variant="rows" rows={2} />}>
        {(voiceprints) =>
          voiceprints.length === 0 ? (
            <EmptyState compact icon={AudioLinesIcon} title={t('settings.vpEmpty')} />
          ) : (
            <ul className="vl-card divide-y divide-line" aria-label={t('settings.voiceprint')}>
              {voiceprints.map(rowOf)}
            </ul>
          )
        }
      </LoadedView>
      {confirmDialog}
      <VoiceprintSheets
        task={task}
        onTask={onTask}
        relations={relations.value ?? []}
        changes={changes}
        onMergeStart={preview.stop}
      />
    </>
  );
}
