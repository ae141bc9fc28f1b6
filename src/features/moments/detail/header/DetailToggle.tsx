import { Button, type ButtonProps } from '#ui/base/Button.tsx';

interface DetailToggleProps extends ButtonProps {
  label: string;
  pressed?: boolean;
}

/** Icon button in the header of a moment. */
export const DetailToggle = ({ label, pressed = false, ...attributes }: DetailToggleProps) => (
  <Button
    {...attributes}
    variant="ghost"
    size="icon-sm"
    tooltip
    aria-label={label}
    aria-pressed={pressed}
  />
);
