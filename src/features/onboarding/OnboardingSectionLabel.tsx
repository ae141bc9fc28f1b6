import type { ReactNode } from 'react';
import { AlertIcon } from '#ui/icons/icons.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import './choices.css';

interface OnboardingSectionLabelProps {
  /** By which a group of fields can name itself. */
  id?: string;
  aside?: ReactNode;
  /** The group lacks an answer. */
  invalid?: boolean;
  children: ReactNode;
}

/** The line above a group of fields. */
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
