/*
 * Asks for occupation and industry, one below the other, without keeping either answer. A change
 * is reported with the name of its field, so the parent can handle both in one function. Both
 * fields get the same count of rejected attempts, and each marks itself only if it is empty.
 */
import type { DeclaredProfile } from '#features/account/user/user.ts';
import { OnboardingWorkField } from './OnboardingWorkField.tsx';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import { useShownOnRejection } from './useShownOnRejection.ts';

interface OnboardingWorkFieldsProps {
  /**
   * If left out, both lists are empty and the user types both answers.
   */
  options?: { occupations: readonly string[]; industries: readonly string[] };
  values: Pick<DeclaredProfile, 'occupation' | 'industry'>;
  onChange: (field: 'occupation' | 'industry', value: string) => void;
  /** How many times the user tried to continue with an empty field. */
  invalidAttempt?: number;
}

export function OnboardingWorkFields({
  options = { occupations: [], industries: [] },
  values,
  onChange,
  invalidAttempt = 0,
}: OnboardingWorkFieldsProps) {
  const { workFields } = useOnboardingCopy();
  // Used as the ref of the element around both fields.
  const fields = useShownOnRejection(invalidAttempt);
  return (
    <div ref={fields} className="grid gap-8">
      <OnboardingWorkField
        label={workFields.occupation}
        options={options.occupations}
        value={values.occupation}
        onChange={(occupation) => onChange('occupation', occupation)}
        invalidAttempt={invalidAttempt}
      />
      <OnboardingWorkField
        label={workFields.industry}
        options={options.industries}
        value={values.industry}
        onChange={(industry) => onChange('industry', industry)}
        invalidAttempt={invalidAttempt}
      />
    </div>
  );
}
