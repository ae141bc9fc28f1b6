import '#unbuilt.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { ChevronLeftIcon } from '#ui/icons/icons.ts';

interface BackButtonProps extends ButtonProps {
  label: string;
  showLabel?: boolean;
}

/** The way back to the page above. */
export const BackButton = ({ label, showLabel = false, ...attributes }: BackButtonProps) => (
  <Button variant="ghost" size={showLabel ? 'sm' : 'icon-sm'} {...attributes} aria-label={label}>
    <ChevronLeftIcon size={20} />
    {showLabel && label}
  </Button>
);
