import { createContext, useContext, useMemo, useState } from 'react';
import type { Rgb } from '#ui/palette/color.ts';
import { refreshPersonPalette } from '#ui/palette/personPalette.ts';
import {
  assignDistinctTones,
  personToneClass,
  type ToneAssignment,
} from '#ui/palette/personTones.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';

/** The colours of the people in a view, chosen so that they differ clearly. */
export interface ToneSet {
  palette: readonly Rgb[];
  indices: ToneAssignment;
}

export const ToneSetContext = createContext<ToneSet | undefined>(undefined);

/** Gives each name a distinct colour. Names that already have a colour from a `PersonToneProvider` keep that colour. */
export function usePersonTones(names: readonly string[]): ToneSet | undefined {
  const around = useContext(ToneSetContext);
  const distinct = [...new Set(names.map((name) => name.trim()).filter(Boolean))];
  const ownPalette = useOwnPalette(!around && distinct.length > 0);
  const palette = around?.palette ?? ownPalette;

  const list = JSON.stringify(distinct);
  return useMemo(() => {
    const people = JSON.parse(list) as string[];
    if (people.length === 0) return around;
    return palette && { palette, indices: assignDistinctTones(people, palette, around?.indices) };
  }, [list, palette, around]);
}

/** Reads the colours for people from the skin, for a view without a `PersonToneProvider`. */
function useOwnPalette(needed: boolean): readonly Rgb[] | undefined {
  const { skinId, appearance } = useSkinContext();
  const skin = `${skinId} ${appearance}`;
  const [read, setRead] = useState<{ skin: string; palette: readonly Rgb[] }>();
  if (needed && read?.skin !== skin) setRead({ skin, palette: refreshPersonPalette() });
  return read?.palette.length ? read.palette : undefined;
}

/** Returns a function that returns the CSS class with a person's colour. */
export function useToneClass(names: readonly string[] = []): (name: string) => string {
  const tones = usePersonTones(names);
  return (name) => {
    const tone = tones?.indices.get(name.trim());
    return tone ? `vl-tone--c${tone}` : personToneClass(name.trim());
  };
}
