/*
 * Draws a tinted box with content, and colours the box and its icon by one `tone`.
 */
import type { ReactNode } from 'react';
import { cn } from './cn.ts';

const tones = {
  neutral: 'bg-surface text-muted',
  accent: 'bg-accent-soft text-ink',
  warn: 'bg-warn/10 text-ink',
};

interface NoticeProps {
  icon?: ReactNode;
  action?: ReactNode;
  tone?: keyof typeof tones;
  className?: string;
  children: ReactNode;
}

/**
 * Needs the same keys as `tones`, since `tone` looks up both.
 */
const glyphs = { neutral: 'text-faint', accent: 'text-accent', warn: 'text-warn' };

/** A coloured block for any content, with an optional icon and action. */
export function Notice({ icon, action, tone = 'neutral', className, children }: NoticeProps) {
  // The action wraps onto its own line once the content beside it would get narrower than its
  // basis of 10rem.
  return (
    <div
      className={cn(
        'vl-notice flex flex-wrap items-center gap-3 rounded-md p-3 text-sm',
        tones[tone],
        className,
      )}
    >
      <div className="flex min-w-0 flex-1 basis-[10rem] gap-2.5">
        {icon && <span className={cn('flex h-[1.55em] items-center', glyphs[tone])}>{icon}</span>}
        <div className="min-w-0 flex-1 wrap-anywhere">{children}</div>
      </div>
      {action}
    </div>
  );
}
