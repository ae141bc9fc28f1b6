/*
 * Lists the existing voiceprints that may belong to the current speaker and passes the selected
 * one to the review. The ranked options, the stored voiceprints and the descriptions are combined
 * into choices, which the search text then narrows for the menu. Only the search text and whether
 * the menu is open are kept here. The selection itself is in the draft of the review.
 */
import { useEffect, useId, useState } from 'react';
import { useRelationDescriptions } from '#features/speakers/useRelationDescriptions.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { VoiceMenu } from '#features/speakers/voiceprints/VoiceMenu.tsx';
import { voiceprintName } from '#features/speakers/voiceprints/voiceprintName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { SearchField } from '#ui/form/SearchField.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';
import { findVoices, voiceChoices } from './voiceChoices.ts';

/**
 * Stands for "no voiceprint" in the menu. When it is selected, no choice has this id, so
 * `chooseVoiceprint` gets undefined.
 */
const noVoice = '';

/** Lets the user select an existing voiceprint for the current speaker. */
export function VoiceprintPicker({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  const showToast = useToast();
  const labelId = useId();
  const [open, setOpen] = useState(false);
  const [search, setSearch] = useState('');
  const { options, loading, error, retry } = review.voiceprintOptions;
  const descriptions = useRelationDescriptions();
  const voiceprints = useVoiceprintStore((store) => store.items);
  // Runs only when the error changes, so that rendering again, for example while the user types a
  // search, does not repeat the toast. The retry button stays visible as long as the error does.
  useEffect(() => {
    if (error) showToast(error, 'error');
  }, [error, showToast]);

  // The store may have no list of voiceprints yet, which counts as an empty one.
  const choices = voiceChoices(options, voiceprints ?? [], descriptions);
  const chosenId = review.draft?.voiceprint_feature_id;
  const found = findVoices(choices, search, chosenId);
  // Looked up in all choices rather than in the found ones, so that the menu button doesn't depend
  // on the search for the name that it shows.
  const chosen = choices.find(({ voiceprint }) => voiceprint.feature_id === chosenId)?.voiceprint;

  // A similarity is a fraction and is shown times 100, so 0.874 becomes 87. The message for an
  // empty result waits until loading has ended without an error, because until then an empty list
  // says nothing.
  return (
    <div className="grid gap-1.5">
      <span id={labelId} className="vl-label">
        {t('voiceprintReview.existing')}
      </span>
      {choices.length > 0 && (
        <SearchField
          value={search}
          label={t('voiceprintReview.search')}
          disabled={review.saving}
          onChange={(event) => setSearch(event.target.value)}
          onKeyDown={({ key }) => {
            // Leads from the search field to the results by keyboard. While the input is locked,
            // this sets `open` to false instead.
            if (key === 'Enter' || key === 'ArrowDown') setOpen(!review.voiceprintInputLocked);
          }}
        />
      )}
      <VoiceMenu
        labelId={labelId}
        text={chosen ? voiceprintName(chosen) : t('voiceprintReview.manual')}
        value={chosenId ?? noVoice}
        disabled={review.saving || review.voiceprintInputLocked}
        open={open}
        onOpenChange={setOpen}
        onChange={(id) =>
          review.chooseVoiceprint(
            choices.find(({ voiceprint }) => voiceprint.feature_id === id)?.voiceprint,
          )
        }
      >
        <DropdownMenu.RadioItem value={noVoice}>
          {t('voiceprintReview.manual')}
        </DropdownMenu.RadioItem>
        {found.map(({ voiceprint, similarity, description }) => (
          <DropdownMenu.RadioItem key={voiceprint.feature_id} value={voiceprint.feature_id}>
            <span className="min-w-0">
              <span className="block truncate">
                {voiceprintName(voiceprint)}
                {similarity !== undefined &&
                  ` · ${t('voiceprintReview.similarity', { value: Math.round(similarity * 100) })}`}
              </span>
              {description && (
                <span className="block truncate text-xs text-muted">{description}</span>
              )}
            </span>
          </DropdownMenu.RadioItem>
        ))}
      </VoiceMenu>
      {loading && (
        <output className="flex items-center gap-2 text-xs text-muted">
          <Spinner size={14} />
          {t('voiceprintReview.ranking')}
        </output>
      )}
      {error && (
        <Button variant="link" size="sm" className="justify-self-start" onClick={retry}>
          {t('common.retry')}
        </Button>
      )}
      {!loading && !error && found.length === 0 && (
        <p className="text-xs text-muted">{t('voiceprintReview.empty')}</p>
      )}
    </div>
  );
}
