/*
 * Turns the current task into open sheets: the kind of task decides which of the four sheets is
 * open, so at most one is. Choosing a source replaces the task with a 'record' or 'upload' task
 * and carries the target along. Recording and upload both end in `keep`, which stores the
 * voiceprint, tells the user and clears the task.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { SampleSourceSheet } from '../library/SampleSourceSheet.tsx';
import type { VoiceprintChanges } from '../library/useVoiceprintChanges.ts';
import { VoiceprintMergeSheet } from '../library/VoiceprintMergeSheet.tsx';
import { type VoiceUpload, VoiceprintUploadSheet } from '../library/VoiceprintUploadSheet.tsx';
import type { RegisteredVoiceprint } from './recorder/registerSample.ts';
import { hasSelfVoiceprint } from './selfVoiceprint.ts';
import { useVoiceprintStore } from './store.ts';
import { voiceprintName } from './voiceprintName.ts';
import { VoiceprintRecorder } from './VoiceprintRecorder.tsx';

/** Action for which a sheet is open. Without a target, the sample is for a new voiceprint. */
export type VoiceprintTask =
  | { kind: 'source' | 'record'; target?: Voiceprint }
  | ({ kind: 'upload' } & VoiceUpload)
  | { kind: 'merge'; target: Voiceprint };

interface VoiceprintSheetsProps {
  task?: VoiceprintTask;
  /** Opens the sheet for another task, or closes the open sheet. */
  onTask: (task?: VoiceprintTask) => void;
  /**
   * Handed on to the upload sheet. An empty list is allowed.
   */
  relations: readonly ProfileRelation[];
  changes: VoiceprintChanges;
  /**
   * Called by the merge sheet when a merge starts. `VoiceprintRows` uses it to stop a playing
   * sample.
   */
  onMergeStart: () => void;
}

/** The sheets in which the user adds a voice sample or merges voiceprints. */
export function VoiceprintSheets({
  task,
  onTask,
  relations,
  changes,
  onMergeStart,
}: VoiceprintSheetsProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { items, upsert } = useVoiceprintStore();
  // If the user already has a voiceprint of their own, a new one must belong to someone else. The
  // recorder then begins with 'other' and locks that choice, and the upload sheet is told the
  // same.
  const hasOwn = hasSelfVoiceprint(items);
  // These constants narrow the task to one kind, so that the sheets below can read its target.
  // They are undefined for other kinds, which closes the sheet.
  const source = task?.kind === 'source' ? task : undefined;
  const recorded = task?.kind === 'record' ? task : undefined;
  const close = () => onTask(undefined);

  // Stores the voiceprint before closing, so the list behind the sheet already contains it when
  // the sheet goes away.
  function keep(voiceprint: RegisteredVoiceprint): void {
    upsert(voiceprint);
    // The service can merge a sample into an existing voiceprint even if the user chose no target,
    // so the outcome counts as well. Without a target, 'created' gives the text for a new
    // voiceprint and 'merged' the one for a merge.
    const isMerged = task?.target !== undefined || voiceprint.registration_outcome === 'merged';
    showToast(t(isMerged ? 'settings.vpMerged' : 'settings.vpRegistered'), 'success');
    close();
  }

  // The sheets stay mounted and are only opened and closed. The recorder's key is the target's id,
  // or `create-true` or `create-false` for a new voiceprint. If the stored list changes `hasOwn`
  // while the recorder is open, the key changes too, and the recorder starts again with the right
  // subject instead of keeping the old default.
  return (
    <>
      <SampleSourceSheet
        open={source !== undefined}
        isAddition={source?.target !== undefined}
        onClose={close}
        onRecord={() => source && onTask({ kind: 'record', target: source.target })}
        onUpload={(file) => source && onTask({ kind: 'upload', target: source.target, file })}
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
            onRegistered={keep}
          />
        )}
      </FloatingSheet>
      <VoiceprintUploadSheet
        upload={task?.kind === 'upload' ? task : undefined}
        relations={relations}
        isForOthers={hasOwn}
        onClose={close}
        onSaved={keep}
      />
      <VoiceprintMergeSheet
        voiceprint={task?.kind === 'merge' ? task.target : undefined}
        changes={changes}
        onStart={onMergeStart}
        onClose={close}
      />
    </>
  );
}
