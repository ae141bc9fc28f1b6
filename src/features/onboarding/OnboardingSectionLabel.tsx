import type { ReactNode } from 'react';
import { AlertIcon } from '#ui/icons/icons.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import './choices.css';

interface OnboardingSectionLabelProps {
  /** For the `aria-labelledby` attribute of the group. */
  id?: string;
  aside?: ReactNode;
  /** Whether the group lacks a required answer. */
  invalid?: boolean;
  children: ReactNode;
}

/** Shows the label above a group of fields. */
export function OnboardingSectionLabel({
  id,
  aside,
  invalid = false,
  children,
}: OnboardingSectionLabelProps) {
  const { missing } = useOnboardingCopy();
  return (
    <div
      className="vl-onboarding-label"
      data-invalid={invalid || undefined}
      role={invalid ? 'alert' : undefined}
    >
      {invalid && <AlertIcon size={15} />}
      <span id={id}>{children}</span>
      {invalid && <span className="text-sm font-normal">{missing}</span>}
      {aside && (
        <span className="vl-onboarding-label__aside" aria-live="polite">
          {aside}
        </span>
      )}
    </div>
  );
}
