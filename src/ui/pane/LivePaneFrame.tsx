import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { ArrowDownIcon } from '#ui/icons/icons.ts';
import { GrowingText, type GrowingTextProps } from './GrowingText.tsx';

interface LatestButtonProps {
  label: string;
  onClick: () => void;
}

/** Floats over a pane that the user has scrolled away from its end. */
export const LatestButton = ({ label, onClick }: LatestButtonProps) => (
  <Button
    variant="outline"
    size="sm"
    className="absolute bottom-3 left-1/2 w-max -translate-x-1/2 rounded-full bg-raised shadow-md"
    onClick={onClick}
  >
    <ArrowDownIcon size={14} />
    {label}
  </Button>
);

interface LivePaneFrameProps extends GrowingTextProps {
  title: string;
  meta?: ReactNode;
  actions?: ReactNode;
  /** Stays above the text that scrolls. */
  status?: ReactNode;
  /** Leads back to the end of the text. */
  latest?: ReactNode;
}

/** A pane of a live view: a head that stays, and a text that grows under it. */
export const LivePaneFrame = ({
  title,
  meta,
  actions,
  status,
  latest,
  className,
  children,
  ...scrolling
}: LivePaneFrameProps) => (
  <section
    aria-label={title}
    className={cn(
      'relative flex h-full min-h-0 min-w-0 flex-col rounded-lg border border-line bg-panel',
      className,
    )}
  >
    {/* Below a tab that names the pane, its name is not shown again. */}
    <header className="flex min-h-12 flex-wrap items-center gap-x-3 border-b border-line px-4 py-2 in-[[role=tabpanel]]:min-h-10 in-[[role=tabpanel]]:border-0 in-[[role=tabpanel]]:not-has-[div:not(:empty)]:sr-only">
      <h2 className="text-sm font-semibold in-[[role=tabpanel]]:sr-only">{title}</h2>
      {meta && <div className="min-w-0 text-xs text-muted">{meta}</div>}
      {actions && <div className="ml-auto flex items-center gap-1">{actions}</div>}
    </header>
    {/* Under a line of its own, text that scrolls away seems to go on, not to be cut. */}
    {status && (
      <div className="grid gap-2 border-b border-line px-4 py-2 empty:hidden">{status}</div>
    )}
    <GrowingText {...scrolling} className="py-3">
      {children}
    </GrowingText>
    {latest}
  </section>
);
