import { Button } from '#ui/base/Button.tsx';
import { ArrowDownIcon } from '#ui/icons/icons.ts';

interface LatestButtonProps {
  label: string;
  onClick: () => void;
}

/** Floats over a pane that the user has scrolled away from its end. */
export const LatestButton = ({ label, onClick }: LatestButtonProps) => (
  <Button
    variant="outline"
    size="sm"
    className="absolute bottom-3 left-1/2 -translate-x-1/2 rounded-full bg-raised shadow-md"
    onClick={onClick}
  >
    <ArrowDownIcon size={14} />
    {label}
  </Button>
);
