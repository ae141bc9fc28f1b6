import { type RefObject, useEffect, useEffectEvent, useId, useState } from 'react';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { isNameless, speakerLabel } from '#ui/environment/speakerLabel.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/** Shows a tab for each speaker who can still be named. */
function SpeakersLeft({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  return (
    <SegmentedTabs
      label={t('speakerReview.selectSpeaker')}
      sizing="content"
      className="mb-2.5 flex-wrap"
      disabled={review.saving}
      value={review.current!.speaker_id}
      onChange={review.selectSpeaker}
      tabs={review.selectable.map(({ speaker_id, display_name }) => ({
        value: speaker_id,
        label: speakerLabel(display_name) || speakerLabel(speaker_id) || t('speakerReview.unknown'),
      }))}
    />
  );
}

interface SpeakerNameChoiceProps {
  fieldRef: RefObject<HTMLInputElement | null>;
  review: SpeakerReviewState;
  onConfirm: () => void;
}

/** Renders the name field for the current speaker, and the tabs of the other speakers. */
export function SpeakerNameChoice({ fieldRef, review, onConfirm }: SpeakerNameChoiceProps) {
  const { t } = useTranslation();
  const fieldId = useId();
  const { current, selectable, draft, saving } = review;
  const [typed, setTyped] = useState<{ speakerId: string; name: string }>();
  const speakerId = current?.speaker_id;
  /** After the user has confirmed a name, the next keys are meant for the next speaker. */
  const expectTyping = useEffectEvent(() => {
    if (!speakerId || fieldRef.current !== document.activeElement) return;
    // Typing replaces the suggested name.
    fieldRef.current?.select();
    // Stay at this speaker, even if saving the previous name fails.
    review.selectSpeaker(speakerId);
  });
  useEffect(() => expectTyping(), [speakerId]);
  if (!current || !draft) return null;
  const { speaking_ms, segment_count } = current;
  // Show a label such as "Speaker 1" as a placeholder, unless the user has typed it as a name.
  const label = isNameless(current.display_name) ? current.display_name : '';
  const isTyped = typed?.speakerId === current.speaker_id && typed.name === draft.display_name;
  const hasName = isTyped || !isNameless(draft.display_name);

  return (
    <div className="grid grid-cols-1 gap-1.5">
      {selectable.length > 1 && <SpeakersLeft review={review} />}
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
      <input
        ref={fieldRef}
        id={fieldId}
        className="vl-input"
        value={hasName ? draft.display_name : ''}
        placeholder={speakerLabel(label) || t('speakerReview.unknown')}
        maxLength={longestSpeakerName}
        autoComplete="off"
        data-autofocus
        // Use `readOnly`, because a disabled field would lose the focus.
        readOnly={saving}
        disabled={review.voiceprintInputLocked}
        onFocus={(event) => event.target.select()}
        onChange={({ target }) => {
          setTyped({ speakerId: current.speaker_id, name: target.value });
          review.updateDraft({ display_name: target.value || label });
        }}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || isComposing(event.nativeEvent)) return;
          // `onConfirm` ignores a press that may be meant for the previous speaker. A user who has typed a name since then
          // means this one.
          if (isTyped) void review.confirmCurrent();
          else onConfirm();
        }}
      />
    </div>
  );
}
