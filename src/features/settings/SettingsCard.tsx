/*
 * Puts rows with lines between them into a plain card or onto a glass surface.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';

interface SettingsCardProps {
  glass?: boolean;
  className?: string;
  children: ReactNode;
}

/** Groups related settings. Each child is a row. */
export function SettingsCard({ glass = false, className, children }: SettingsCardProps) {
  // As a container, this lets rows adapt to the width of the card rather than the window.
  const rows = <div className="@container divide-y divide-line">{children}</div>;
  if (glass) return <GlassSurface className={cn('rounded-lg', className)}>{rows}</GlassSurface>;
  return <div className={cn('vl-card', className)}>{rows}</div>;
}
