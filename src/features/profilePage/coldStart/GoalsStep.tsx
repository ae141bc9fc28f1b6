/*
 * Renders the second step of the questionnaire, in which the user picks goals. It holds no state:
 * each press or keystroke builds a new `GoalChoice` for `onChange`, and the parent passes it back
 * as `choice`. The count, the line below the title, the submit button and the preview under the
 * chips all derive from that one value. If there are no options, a view for loading them again
 * replaces the form, and the button is disabled.
 */
import type { ProfileOnboarding } from '#features/profile/persona/personaOnboarding.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ChoiceChip } from '#ui/form/ChoiceChip.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { ArrowRightIcon, FlagIcon, PenLineIcon, PlusIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { chosenCount, customGoal, type GoalChoice, togglePreset } from './chosenGoals.ts';
import { ColdStartStepPage } from './ColdStartStepPage.tsx';
import { presetIcons } from './presetIcons.ts';

/**
 * The limit applies to the text as typed, before `customGoal` trims it, so spaces at either end
 * use up room too.
 */
const longestGoal = 128;

interface GoalsStepProps {
  title: string;
  options: ProfileOnboarding['goal_options'];
  choice: GoalChoice;
  saving: boolean;
  onChange: (choice: GoalChoice) => void;
  /**
   * Offered only when `options` is empty.
   */
  onReload: () => unknown;
  onBack: () => void;
  onSubmit: () => void;
}

/** Lets the user choose some of the offered goals, and write one of their own. */
export function GoalsStep({
  title,
  options,
  choice,
  saving,
  onChange,
  onReload,
  onBack,
  onSubmit,
}: GoalsStepProps) {
  const { t } = useTranslation();
  // Names the step in the eyebrow and the group of chips, and becomes the heading if `title` is
  // empty.
  const name = t('profileCold.task2Title');
  // The user's own goal counts only if it is switched on and isn't blank: two presets and ' Sing '
  // make 3, two presets and a few spaces make 2.
  const count = chosenCount(choice);
  // Empty while the own goal is switched off or blank. Its chip is therefore pressed only once
  // there is text, although the field appears as soon as `isCustomOn` is set. Switching it off
  // leaves `choice.custom` alone, so the text returns when it is switched on again.
  const own = customGoal(choice);
  const selected = t('profileCold.selected', { n: count });
  return (
    <ColdStartStepPage
      index={2}
      eyebrow={`${t('profileCold.stepEyebrow', { index: 2 })} · ${name}`}
      title={title || name}
      meta={count > 0 ? selected : t('profileCold.multi')}
      stepOf={t('profileCold.stepOf', { index: 2 })}
      back={t('profileCold.back')}
      legal={t('profileCold.disclaimer')}
      saving={saving}
      onBack={onBack}
      action={
        <Button
          size="lg"
          loading={saving}
          disabled={count === 0 || options.length === 0}
          onClick={onSubmit}
        >
          {t('profileCold.generate')}
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      {options.length === 0 ? (
        <LoadFailedView onRetry={onReload} />
      ) : (
        <>
          <fieldset className="vl-choices" aria-label={name}>
            {options.map(({ preset, label }) => (
              <ChoiceChip
                key={preset}
                icon={presetIcons[preset]}
                label={label}
                pressed={choice.presets.includes(preset)}
                onClick={() => onChange(togglePreset(choice, preset))}
              />
            ))}
            <ChoiceChip
              icon={PlusIcon}
              label={own || t('profileCold.custom')}
              pressed={own !== ''}
              onClick={() => onChange({ ...choice, isCustomOn: !choice.isCustomOn })}
            />
          </fieldset>
          {choice.isCustomOn && (
            <TextField
              autoFocus
              maxLength={longestGoal}
              aria-label={t('profileCold.custom')}
              placeholder={t('profileCold.customPlaceholder')}
              value={choice.custom}
              onChange={(event) => onChange({ ...choice, custom: event.target.value })}
            />
          )}
          <div className="vl-cold-preview" data-empty={count === 0 || undefined}>
            <p>
              <FlagIcon size={16} />
              {t('profileCold.startTitle')}
            </p>
            {count > 0 && (
              <ul aria-label={selected}>
                {options
                  .filter(({ preset }) => choice.presets.includes(preset))
                  .map(({ preset, label }) => {
                    // The capital letter is needed, because JSX takes a lower-case name for an
                    // HTML tag. The list is filtered from `options`, so the goals appear in the
                    // order of the offer and not in the order in which they were chosen.
                    const Icon = presetIcons[preset];
                    return (
                      <li key={preset}>
                        <Icon size={14} />
                        {label}
                      </li>
                    );
                  })}
                {own && (
                  <li>
                    <PenLineIcon size={14} />
                    {own}
                  </li>
                )}
              </ul>
            )}
          </div>
        </>
      )}
    </ColdStartStepPage>
  );
}
