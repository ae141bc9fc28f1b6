/*
 * Stacks its children with dividing lines, on a glass surface or a plain card.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';

interface SettingsCardProps {
  glass?: boolean;
  className?: string;
  children: ReactNode;
}

/** Settings that belong together, a row each. */
export function SettingsCard({ glass = false, className, children }: SettingsCardProps) {
  // Shared by both variants, so the dividers and the caller's classes apply to either; only the
  // plain one adds `vl-card`.
  const look = cn('divide-y divide-line rounded-lg', className);
  if (glass) return <GlassSurface className={look}>{children}</GlassSurface>;
  return <div className={cn('vl-card', look)}>{children}</div>;
}
