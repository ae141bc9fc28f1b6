import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

const tones = {
  muted: 'bg-surface text-muted',
  warning: 'bg-warn/10 text-ink [&>svg]:text-warn',
};

interface LiveNoteProps {
  icon?: ReactNode;
  tone?: keyof typeof tones;
  children: ReactNode;
}

/**
 * Shows the status of a live pane in one line above it. `RecordingAnnouncer` reads the status to users of screen
 * readers.
 */
export const LiveNote = ({ icon, tone = 'muted', children }: LiveNoteProps) => (
  <div
    className={cn(
      'flex items-center gap-2 rounded-md px-3 py-2 text-xs [&>svg]:shrink-0',
      tones[tone],
    )}
  >
    {icon}
    <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2 gap-y-1">{children}</div>
  </div>
);
