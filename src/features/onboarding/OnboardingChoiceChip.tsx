/*
 * Renders a toggle button whose state belongs to the parent: a press only calls `onClick`, and the
 * chip changes when a new `pressed` arrives. The check icon is rendered in both states, so
 * `aria-pressed` tells them apart.
 */
import { CheckIcon, type IconComponent } from '#ui/icons/icons.ts';
import './choices.css';

interface OnboardingChoiceChipProps {
  icon?: IconComponent;
  label: string;
  pressed: boolean;
  disabled?: boolean;
  onClick: () => void;
}

/** One of several answers, which a press takes or leaves. */
export const OnboardingChoiceChip = ({
  icon: Icon,
  label,
  pressed,
  disabled,
  onClick,
}: OnboardingChoiceChipProps) => (
  <button
    type="button"
    className="vl-onboarding-chip"
    aria-pressed={pressed}
    disabled={disabled}
    onClick={onClick}
  >
    {Icon && <Icon size={18} />}
    <b>{label}</b>
    <CheckIcon size={16} className="vl-onboarding-chip__check" />
  </button>
);
