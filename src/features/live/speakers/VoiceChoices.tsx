/*
 * Shows the known voices as radio buttons, followed by one for a new voice. The parent holds the
 * selection: a click reports a value through `onChoose`, and the button is checked once that value
 * comes back as `target`. Voiceprint ids and `newVoice` share this one string, so the parent can
 * tell the cases apart by comparing with `newVoice`.
 */
import type { ReactNode } from 'react';
import { SpeakerSubjectBadge } from '#features/speakers/SpeakerSubjectBadge.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon } from '#ui/icons/icons.ts';

/** The value of the choice for an unknown voice. */
export const newVoice = 'new';

interface VoiceChoicesProps {
  /** Contains only active voiceprints. */
  voiceprints: readonly Voiceprint[];
  /**
   * Holds back the notice about an empty list, which would be premature while the voices are still
   * on their way.
   */
  loading: boolean;
  /** The id of a voiceprint, or `newVoice`. */
  target?: string;
  onChoose: (target: string) => void;
  /**
   * Set on the fieldset, which disables every radio button inside it, including the one for a new
   * voice.
   */
  disabled: boolean;
}

/** Lets the user choose the owner of a voice. */
export function VoiceChoices({
  voiceprints,
  loading,
  target,
  onChoose,
  disabled,
}: VoiceChoicesProps) {
  const { t } = useTranslation();
  // Builds one row. The value is at once the React key, the value of the input and the argument of
  // `onChoose`, so it must be unique among the rows. The shared input name joins the rows into one
  // group for the arrow keys, even though the last one stands outside the scrolling list.
  const choice = (value: string, children: ReactNode) => (
    <label
      key={value}
      className="flex items-center gap-3 rounded-md px-3 py-2 has-checked:bg-accent-soft not-has-checked:hover:bg-surface"
    >
      <input
        type="radio"
        name="speaker-target"
        value={value}
        checked={target === value}
        onChange={() => onChoose(value)}
        className="size-4 shrink-0 accent-accent"
      />
      {children}
    </label>
  );
  // The row for a new voice comes after the scrolling area, so a long list of voices can't push it
  // out of view.
  return (
    <fieldset disabled={disabled} className="grid gap-2">
      <legend className="vl-label mb-2">{t('speakerCorrection.candidates')}</legend>
      <div className="max-h-56 overflow-y-auto">
        {voiceprints.length === 0 && !loading && (
          <EmptyState compact icon={AudioLinesIcon} title={t('speakerCorrection.empty')} />
        )}
        {voiceprints.map((voice) =>
          choice(
            voice.feature_id,
            <>
              <span className="min-w-0 flex-1">
                <span className="block truncate text-sm">
                  {voice.display_name || voice.sample_label || t('speakerReview.unknown')}
                </span>
                {voice.matching_sample_count === 0 && (
                  <span className="block text-xs text-faint">
                    {t('speakerCorrection.noMatchingSamples')}
                  </span>
                )}
              </span>
              <SpeakerSubjectBadge subject={voice.subject} showUnknown />
              <span className="text-xs text-faint">
                {t('speakerCorrection.samples', { count: voice.sample_count })}
              </span>
            </>,
          ),
        )}
      </div>
      {choice(newVoice, <span className="text-sm">{t('speakerCorrection.create')}</span>)}
    </fieldset>
  );
}
