import type { Moment } from '#models/moments/moment.ts';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { MomentTypeGlyph } from '../timeline/row/MomentTypeGlyph.tsx';

interface MomentTypeIconProps {
  moment: Pick<Moment, 'type'>;
  /** Whether the moment is being recorded. */
  live?: boolean;
  size?: number;
}

/** Renders the icon for the type of a moment. A skin can replace the icon. */
export function MomentTypeIcon({ moment: { type }, live = false, size = 15 }: MomentTypeIconProps) {
  if (live) return <AudioLinesIcon size={size} aria-hidden />;
  return (
    <SkinSlot
      name="icon.momentType"
      kind={type === 'multimodal' ? 'file' : type}
      size={size}
      fallback={<MomentTypeGlyph type={type} size={size} />}
    />
  );
}
