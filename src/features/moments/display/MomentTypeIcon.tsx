import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import type { Moment } from '#models/moments/moment.ts';
import { MomentTypeGlyph } from '../timeline/row/MomentTypeGlyph.tsx';

interface MomentTypeIconProps {
  moment: Pick<Moment, 'type'>;
  /** It is being recorded. */
  live?: boolean;
  size?: number;
}

/** What kind of moment it is, drawn by the skin if it can. */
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
