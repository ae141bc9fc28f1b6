import type { ReactNode } from 'react';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';

type Entry = SkinSlots['nav.icon'];

/** Creates a navigation icon inside a box. The skin's styles read the state of the icon from attributes of the box. */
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

/** Creates a navigation icon that changes to sound waves while a recording is running. */
export const audibleNavIcon = (Glyph: (entry: Omit<Entry, 'recording'>) => ReactNode) =>
  function NavIcon({ recording, ...entry }: Entry) {
    return recording ? <AudioLinesIcon size={20} aria-hidden /> : <Glyph {...entry} />;
  };
