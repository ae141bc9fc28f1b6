/*
 * Builds a bordered panel and its sections from plain elements that pass on the caller's
 * attributes. Each part sets `data-slot` after those attributes, so a caller can't replace it, and
 * adds the caller's classes to its own through `cn`. The panel supplies the vertical spacing and
 * the sections the horizontal padding.
 */
import type { ComponentProps } from 'react';
import { cn } from '#ui/base/cn.ts';

export const Card = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div
    {...attributes}
    data-slot="card"
    className={cn(
      'flex flex-col gap-4 rounded-lg border border-line bg-panel py-4 wrap-anywhere shadow-sm',
      className,
    )}
  />
);

export const CardHeader = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} data-slot="card-header" className={cn('grid gap-1 px-4', className)} />
);

export const CardTitle = ({ className, children, ...attributes }: ComponentProps<'h3'>) => (
  <h3 {...attributes} data-slot="card-title" className={cn('text-base font-bold', className)}>
    {children}
  </h3>
);

export const CardDescription = ({ className, ...attributes }: ComponentProps<'p'>) => (
  <p
    {...attributes}
    data-slot="card-description"
    className={cn('text-[0.8125rem] text-muted', className)}
  />
);

/**
 * Has no vertical padding, because the `gap-4` and `py-4` of `Card` already separate the sections.
 * Content placed directly in `Card` would touch its side borders.
 */
export const CardContent = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} data-slot="card-content" className={cn('px-4', className)} />
);

export const CardFooter = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div
    {...attributes}
    data-slot="card-footer"
    className={cn('flex flex-wrap items-center gap-2 px-4 *:max-w-full', className)}
  />
);
