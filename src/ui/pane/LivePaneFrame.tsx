import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { ArrowDownIcon } from '#ui/icons/icons.ts';
import { GrowingText, type GrowingTextProps } from './GrowingText.tsx';

interface LatestButtonProps {
  label: string;
  onClick: () => void;
}

/** A button that leads back to the end of the text. Shown after the user has scrolled away from the end. */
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
  /** Shown above the scrolling text. */
  status?: ReactNode;
  /** The button that leads back to the end of the text. */
  latest?: ReactNode;
}

/** A pane of a live view, with a fixed header and a growing text below. */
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
    {/* Inside a tab panel, the tab already shows the title, so the title is hidden here. */}
    <header className="flex min-h-12 flex-wrap items-center gap-x-3 border-b border-line px-4 py-2 in-[[role=tabpanel]]:min-h-10 in-[[role=tabpanel]]:border-0 in-[[role=tabpanel]]:not-has-[div:not(:empty)]:sr-only">
      <h2 className="text-sm font-semibold in-[[role=tabpanel]]:sr-only">{title}</h2>
      {meta && <div className="min-w-0 text-xs text-muted">{meta}</div>}
      {actions && <div className="ml-auto flex items-center gap-1">{actions}</div>}
    </header>
    {/* The status has a border, so that the text that scrolls behind it doesn't look cut off. */}
    {status && (
      <div className="grid gap-2 border-b border-line px-4 py-2 empty:hidden">{status}</div>
    )}
    <GrowingText {...scrolling} className="py-3">
      {children}
    </GrowingText>
    {latest}
  </section>
);
