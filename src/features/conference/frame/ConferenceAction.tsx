/*
 * Wraps a router link in a small button; link properties pass through unchanged, and any emphasis
 * other than 'primary' gives the outlined look.
 */
import type { ComponentProps } from 'react';
import { Link } from 'react-router';
import { Button } from '#ui/base/Button.tsx';

interface ConferenceActionProps extends ComponentProps<typeof Link> {
  emphasis?: 'primary' | 'secondary';
}

/** Renders a link that looks like a button. */
export function ConferenceAction({ emphasis = 'secondary', ...link }: ConferenceActionProps) {
  return (
    <Button asChild size="sm" variant={emphasis === 'primary' ? 'primary' : 'outline'}>
      <Link {...link} />
    </Button>
  );
}
