/*
 * Shows one voiceprint as a list item with its name, its menu and, when expanded, its linked
 * person and samples. Rename, link and delete each pass a task to `change`, together with the text
 * for success. A task hands the reply of the service to `keep` if the voiceprint continues to
 * exist, whereas deletion removes it from the store itself. Playback and confirmation come from
 * the caller, and the row's only own state is whether the name is being edited.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { NameForm } from '#ui/form/NameForm.tsx';
import { AudioLinesIcon, EllipsisIcon, PencilIcon } from '#ui/icons/icons.ts';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
import { SpeakerSubjectBadge } from '../SpeakerSubjectBadge.tsx';
import { voiceprintApi } from '../voiceprints/api.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';
import { voiceprintName } from '../voiceprints/voiceprintName.ts';
import { LinkedPerson } from './LinkedPerson.tsx';
import { makeSelf } from './makeSelf.ts';
import { mostSamples } from './mergeRules.ts';
import type { SamplePreview } from './useSamplePreview.ts';
import type { VoiceprintChanges } from './useVoiceprintChanges.ts';
import { VoiceprintSamples } from './VoiceprintSamples.tsx';

interface VoiceprintRowProps {
  voiceprint: Voiceprint;
  /**
   * Also decides whether the pencil button is shown, so a collapsed row can't start a rename.
   */
  expanded: boolean;
  /** Undefined on the page of a single voiceprint, where the row is always expanded. */
  onToggle?: () => void;
  /**
   * While undefined, the menu for the linked person stays disabled.
   */
  relations?: readonly ProfileRelation[];
  changes: VoiceprintChanges;
  /**
   * Its `played` value tells which voiceprint and sample are playing, so that a deletion can stop
   * the right one.
   */
  preview: SamplePreview;
  confirm: Confirm;
  onAddSample: () => void;
  /** Undefined if the service can't merge voiceprints. */
  onMerge?: () => void;
}

/** Shows a voiceprint with all actions for it. */
export function VoiceprintRow({
  voiceprint,
  expanded,
  onToggle,
  relations,
  changes: { busy, change },
  preview,
  confirm,
  onAddSample,
  onMerge,
}: VoiceprintRowProps) {
  const { t } = useTranslation();
  const [isRenaming, setRenaming] = useState(false);
  // The form edits the raw `display_name`, while the row and the deletion prompt show the result
  // of `voiceprintName`.
  const { feature_id: id, display_name, subject, sample_count } = voiceprint;
  // The user's own voiceprint offers neither a linked person nor the action that makes it their
  // own.
  const isOwn = subject === 'self';

  // The result tells the name form whether the new name was saved.
  async function rename(name: string): Promise<boolean> {
    const isSaved = await change(
      (keep) => keep(voiceprintApi.setVoiceprintDisplayName(id, name)),
      t('common.saved'),
    );
    // `change` can resolve to undefined, which must count as not saved.
    return isSaved ?? false;
  }

  function link(relationId: string): void {
    // Choosing the current person again sends nothing. A missing link counts as '', so choosing no
    // person for an unlinked voiceprint ends here too.
    if (relationId === (voiceprint.linked_relation_id ?? '')) return;
    void change(
      (keep) => keep(voiceprintApi.setVoiceprintRelation(id, relationId)),
      t('settings.vpRelationSaved'),
    );
  }

  // Both deletions share this prompt. The description names the voiceprint even if just a sample
  // is deleted, so the title must say which of the two it is.
  const confirmDeletion = (title: string): Promise<boolean> =>
    confirm({
      title,
      description: voiceprintName(voiceprint),
      confirmLabel: t('common.delete'),
      danger: true,
    });

  async function remove(): Promise<void> {
    if (!(await confirmDeletion(t('settings.vpDeleteConfirm')))) return;
    // Stops playback only after the user has agreed and only if a sample of this voiceprint is
    // playing; any other preview continues.
    if (preview.played?.featureId === id) preview.stop();
    // Takes no `keep`, because no voiceprint is left whose new version could be kept.
    await change(async () => {
      // A voiceprint that the service no longer knows is already gone, so that failure is passed
      // over and the next line still removes the entry.
      await voiceprintApi.deleteVoiceprint(id).catch(ignoreNotFound);
      useVoiceprintStore.getState().remove(id);
    }, t('common.saved'));
  }

  async function removeSample(sampleId: string): Promise<void> {
    if (!(await confirmDeletion(t('settings.vpDeleteSampleConfirm')))) return;
    // Compares the sample and not the voiceprint, so another sample of the same voiceprint plays
    // on.
    if (preview.played?.sampleId === sampleId) preview.stop();
    // The voiceprint outlives its sample, so here the reply goes to `keep`, as with a rename.
    await change(
      (keep) => keep(voiceprintApi.deleteVoiceprintSample(id, sampleId)),
      t('common.saved'),
    );
  }

  // While the name is edited, the form replaces the button that expands the row, and the pencil
  // disappears. Adding a sample is disabled from `mostSamples` upwards, so a voiceprint that holds
  // exactly that many is full. The hint about matching samples needs a count of exactly 0: an
  // undefined count shows nothing. On the page of a single voiceprint, `onToggle` is missing, so
  // the button is disabled and has no arrow.
  return (
    <li>
      <div className="flex min-h-14 items-center gap-1 py-1.5 pr-2 pl-4">
        {isRenaming ? (
          <NameForm
            name={display_name}
            label={t('common.edit')}
            maxLength={longestSpeakerName}
            busy={busy}
            onSave={rename}
            onClose={() => setRenaming(false)}
          />
        ) : (
          <button
            type="button"
            className="flex min-w-0 flex-1 items-center gap-3 py-2 text-left"
            aria-expanded={expanded}
            disabled={!onToggle}
            onClick={onToggle}
          >
            <AudioLinesIcon size={18} aria-hidden className="shrink-0 text-muted" />
            <span className="truncate">{voiceprintName(voiceprint)}</span>
            {isOwn && <SpeakerSubjectBadge subject="self" />}
            <span className="ml-auto shrink-0 text-xs text-muted">
              {t('settings.vpSampleCount', { count: sample_count })}
            </span>
            {onToggle && <DisclosureIcon open={expanded} />}
          </button>
        )}
        {expanded && !isRenaming && (
          <IconButton
            className="size-9"
            aria-label={t('common.edit')}
            disabled={busy}
            onClick={() => setRenaming(true)}
          >
            <PencilIcon size={16} />
          </IconButton>
        )}
        <DropdownMenu.Root modal={false}>
          <DropdownMenu.Trigger>
            <IconButton className="size-9" aria-label={t('settings.vpMoreActions')} disabled={busy}>
              <EllipsisIcon size={18} />
            </IconButton>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content align="end">
            <DropdownMenu.Item
              disabled={busy || sample_count >= mostSamples}
              onSelect={onAddSample}
            >
              {t('settings.vpAddSample')}
            </DropdownMenu.Item>
            {onMerge && (
              <DropdownMenu.Item disabled={busy} onSelect={onMerge}>
                {t('voiceprintReview.merge')}
              </DropdownMenu.Item>
            )}
            {!isOwn && (
              <DropdownMenu.Item
                disabled={busy}
                onSelect={() =>
                  void change((keep) => makeSelf(voiceprint, keep), t('settings.vpSubjectSaved'))
                }
              >
                {t('settings.vpEnableSelf')}
              </DropdownMenu.Item>
            )}
            <DropdownMenu.Item danger disabled={busy} onSelect={() => void remove()}>
              {t('settings.vpDelete')}
            </DropdownMenu.Item>
          </DropdownMenu.Content>
        </DropdownMenu.Root>
      </div>
      {expanded && (
        <div className="grid gap-3 px-4 pb-4 text-sm">
          {!isOwn && (
            <LinkedPerson
              voiceprint={voiceprint}
              relations={relations}
              busy={busy}
              onChange={link}
            />
          )}
          {voiceprint.matching_sample_count === 0 && (
            <p className="text-muted">{t('speakerCorrection.noMatchingSamples')}</p>
          )}
          <VoiceprintSamples
            voiceprint={voiceprint}
            preview={preview}
            busy={busy}
            onDelete={(sampleId) => void removeSample(sampleId)}
          />
        </div>
      )}
    </li>
  );
}
