/*
 * Draws a round icon above a label, as one button. While `busy`, a spinner replaces the icon and
 * the button can't be clicked, but it keeps full opacity, unlike a tile that is merely disabled.
 */
import type { ReactNode } from 'react';
import { Spinner } from '#ui/base/Spinner.tsx';

interface ShareTileProps {
  icon: ReactNode;
  label: string;
  /**
   * Blocks clicks even if `disabled` is false.
   */
  busy?: boolean;
  disabled?: boolean;
  onClick: () => void;
}

/** Shows a large button for one way to share. */
export const ShareTile = ({ icon, label, busy = false, disabled, onClick }: ShareTileProps) => (
  <button
    type="button"
    disabled={disabled || busy}
    aria-busy={busy}
    className="group grid content-start justify-items-center gap-2 text-center text-xs text-muted disabled:opacity-45 aria-busy:opacity-100"
    onClick={onClick}
  >
    <span className="grid size-12 place-content-center rounded-full bg-accent-soft text-accent-dark transition-colors group-enabled:group-hover:bg-accent group-enabled:group-hover:text-accent-contrast">
      {busy ? <Spinner size={20} /> : icon}
    </span>
    {label}
  </button>
);
