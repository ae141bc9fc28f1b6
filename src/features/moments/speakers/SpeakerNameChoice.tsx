import { useEffect, useId, useRef } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { isComposing } from '#ui/environment/isComposing.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { formatClock } from '#texts/formatClock.ts';
import { ChevronsUpDownIcon } from '#ui/icons/icons.ts';
import { longestSpeakerName } from '#records/speakers/speakerNames.ts';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/** Takes the name of the speaker under review, and leads to the others. */
export function SpeakerNameChoice({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  const fieldId = useId();
  const field = useRef<HTMLInputElement>(null);
  const { current, selectable, draft, saving } = review;
  const speakerId = current?.speaker_id;
  // Whoever has confirmed a name by the keyboard writes the next one.
  useEffect(() => {
    if (field.current === document.activeElement) field.current?.select();
  }, [speakerId]);
  if (!current || !draft) return null;
  const { speaking_ms, segment_count } = current;
  // A label that nobody has changed reads as it does everywhere else.
  const isUntouched = draft.display_name === current.display_name;

  return (
    <div className="grid gap-1.5">
      <div className="flex items-baseline justify-between gap-3">
        <label className="vl-label" htmlFor={fieldId}>
          {t('speakerReview.name')}
        </label>
        {speaking_ms > 0 && (
          <span className="text-xs text-muted tabular-nums">
            {t('speakerReview.speakingTime', {
              duration: formatClock(Math.round(speaking_ms / 1000)),
              count: segment_count,
            })}
          </span>
        )}
      </div>
      <div className="relative">
        <input
          ref={field}
          id={fieldId}
          className="vl-input pr-11"
          value={isUntouched ? speakerLabel(draft.display_name) : draft.display_name}
          placeholder={t('speakerReview.unknown')}
          maxLength={longestSpeakerName}
          autoComplete="off"
          data-autofocus
          // A field that is disabled would lose the focus.
          readOnly={saving}
          disabled={review.voiceprintInputLocked}
          onFocus={(event) => event.target.select()}
          onChange={(event) => review.updateDraft({ display_name: event.target.value })}
          onKeyDown={(event) => {
            if (event.key === 'Enter' && !isComposing(event.nativeEvent))
              void review.confirmCurrent();
          }}
        />
        {selectable.length > 1 && (
          <DropdownMenu.Root modal={false}>
            <DropdownMenu.Trigger asChild>
              <IconButton
                className="vl-reach absolute inset-y-0 right-1 my-auto size-9 text-muted"
                aria-label={t('speakerReview.selectSpeaker')}
                disabled={saving}
              >
                <ChevronsUpDownIcon size={16} />
              </IconButton>
            </DropdownMenu.Trigger>
            <DropdownMenu.Content align="end">
              <DropdownMenu.RadioGroup
                value={current.speaker_id}
                onValueChange={review.selectSpeaker}
              >
                {selectable.map(({ speaker_id, display_name }) => (
                  <DropdownMenu.RadioItem key={speaker_id} value={speaker_id}>
                    {speakerLabel(display_name) ||
                      speakerLabel(speaker_id) ||
                      t('speakerReview.unknown')}
                  </DropdownMenu.RadioItem>
                ))}
              </DropdownMenu.RadioGroup>
            </DropdownMenu.Content>
          </DropdownMenu.Root>
        )}
      </div>
    </div>
  );
}
