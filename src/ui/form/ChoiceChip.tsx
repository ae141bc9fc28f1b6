import { cn } from '#ui/base/cn.ts';
import { CheckIcon, type IconComponent } from '#ui/icons/icons.ts';
import './choices.css';

interface ChoiceChipProps {
  icon?: IconComponent;
  label: string;
  pressed: boolean;
  /** Whether a check mark is shown. By default, it is shown while the chip is pressed. */
  checked?: boolean;
  onClick: () => void;
}

/** A toggle button for one of several answers. */
export const ChoiceChip = ({
  icon: Icon,
  label,
  pressed,
  checked = pressed,
  onClick,
}: ChoiceChipProps) => (
  <button type="button" className="vl-choice" aria-pressed={pressed} onClick={onClick}>
    {Icon && <Icon size={18} />}
    <b>{label}</b>
    <CheckIcon size={16} className={cn(!checked && 'invisible')} />
  </button>
);
