import type { ReactNode } from 'react';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';

type Entry = SkinSlots['nav.icon'];

/** Puts the glyph of a navigation entry into a box that tells the skin's styles how the entry stands. */
export const boxedNavIcon = (className: string, Glyph: (entry: Pick<Entry, 'item'>) => ReactNode) =>
  function NavIcon({ item, active, variant = 'sidebar', recording }: Entry) {
    return (
      <span
        className={className}
        data-variant={variant}
        data-active={active || undefined}
        data-recording={recording || undefined}
        aria-hidden
      >
        <Glyph item={item} />
      </span>
    );
  };

/** Shows sound in place of the entry's glyph while a recording runs. */
export const audibleNavIcon = (Glyph: (entry: Omit<Entry, 'recording'>) => ReactNode) =>
  function NavIcon({ recording, ...entry }: Entry) {
    return recording ? <AudioLinesIcon size={20} aria-hidden /> : <Glyph {...entry} />;
  };
