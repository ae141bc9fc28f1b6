import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

const tones = {
  neutral: 'bg-surface text-muted',
  accent: 'bg-accent-soft text-accent',
  danger: 'bg-danger/10 text-danger',
};

interface BadgeProps {
  tone?: keyof typeof tones;
  /** Uses a monospace font, for commands and other names that the user types. */
  mono?: boolean;
  children: ReactNode;
}

export const Badge = ({ tone = 'neutral', mono = false, children }: BadgeProps) => (
  <span
    className={cn(
      'max-w-full shrink-0 truncate rounded-sm px-1.5 py-0.5 text-xs',
      tones[tone],
      mono && 'font-mono',
    )}
  >
    {children}
  </span>
);
