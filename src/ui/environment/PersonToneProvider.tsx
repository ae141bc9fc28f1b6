import type { ReactNode } from 'react';
import { ToneSetContext, usePersonTones } from './personTones.ts';

/** Gives the listed people distinct colours in everything below it. */
export function PersonToneProvider({
  names,
  children,
}: {
  names: readonly string[];
  children: ReactNode;
}) {
  return <ToneSetContext value={usePersonTones(names)}>{children}</ToneSetContext>;
}
