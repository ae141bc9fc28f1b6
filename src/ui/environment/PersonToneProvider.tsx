import type { ReactNode } from 'react';
import { ToneSetContext, usePersonTones } from './personTones.ts';

/** Gives each listed person a distinct colour in all components inside. */
export function PersonToneProvider({
  names,
  children,
}: {
  names: readonly string[];
  children: ReactNode;
}) {
  return <ToneSetContext value={usePersonTones(names)}>{children}</ToneSetContext>;
}
