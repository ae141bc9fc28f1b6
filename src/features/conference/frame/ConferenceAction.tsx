import type { ComponentProps } from 'react';
import { Link } from 'react-router';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';

interface ConferenceActionProps extends ComponentProps<typeof Link> {
  emphasis?: 'primary' | 'secondary';
}

/** A link that looks like a button. On phones a secondary one shows its icon alone. */
export function ConferenceAction({
  emphasis = 'secondary',
  className,
  children,
  ...link
}: ConferenceActionProps) {
  return (
    <Button
      asChild
      size="sm"
      variant={emphasis === 'primary' ? 'primary' : 'outline'}
      tooltip={link['aria-label']}
      className={cn('vl-conference-action', className)}
    >
      <Link {...link} data-emphasis={emphasis}>
        {children}
      </Link>
    </Button>
  );
}
