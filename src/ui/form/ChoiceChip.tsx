import { cn } from '#ui/base/cn.ts';
import { CheckIcon, type IconComponent } from '#ui/icons/icons.ts';
import './choices.css';

interface ChoiceChipProps {
  icon?: IconComponent;
  label: string;
  pressed: boolean;
  /** Whether it shows a check mark: mostly as long as it is pressed. */
  checked?: boolean;
  onClick: () => void;
}

/** One of several answers, which a press takes or leaves. */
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
