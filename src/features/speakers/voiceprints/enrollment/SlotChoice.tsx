/*
 * Shows a button for each needed sample and marks the saved ones with a tick. The buttons come
 * from `numbers`, not from `slots`, so samples that were never recorded have one too. A saved
 * sample stays selectable, because only `disabled` blocks a button.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import type { VoiceprintEnrollmentSlot } from './flow.ts';
import { isSlotSaved } from './slots.ts';

interface SlotChoiceProps {
  /** Numbers of the samples that the voiceprint needs. */
  numbers: readonly number[];
  slots: readonly VoiceprintEnrollmentSlot[];
  /** Undefined if no sample is missing. */
  chosen?: number;
  onChoose: (slot: number) => void;
  disabled: boolean;
}

/** Lets the user choose which sample to record next. */
export function SlotChoice({ numbers, slots, chosen, onChoose, disabled }: SlotChoiceProps) {
  const { t } = useTranslation();
  // An entry in `slots` isn't enough, because a rejected sample has one too. If only sample 3 is
  // saved, only button 3 gets the tick.
  const isDone = (number: number) =>
    slots.some((each) => each.slot === number && isSlotSaved(each));
  return (
    <div role="group" aria-label={t('voiceprintEnrollment.title')} className="flex flex-wrap gap-2">
      {numbers.map((slot) => (
        <Button
          key={slot}
          size="sm"
          variant={slot === chosen ? 'primary' : 'secondary'}
          aria-pressed={slot === chosen}
          disabled={disabled}
          onClick={() => onChoose(slot)}
        >
          {t('voiceprintEnrollment.step', { slot, total: numbers.length })}
          {isDone(slot) && ' ✓'}
        </Button>
      ))}
    </div>
  );
}
