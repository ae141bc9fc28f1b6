import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Glyph, type Glyphs } from './Glyph.tsx';

/** Draws the icon before a section of a summary, in a box: the skin's own, or the standard one for a kind that it leaves out. */
export const summaryIcon = (boxSize: number, glyphs: Glyphs, glyphSize = glyphs.frame.size) =>
  function SummaryIcon({ kind, tone, children }: SkinSlots['summary.icon']) {
    return (
      <span className={cn('vl-summary-icon', tone)} style={{ width: boxSize, height: boxSize }}>
        {Object.hasOwn(glyphs.drawings, kind) ? (
          <Glyph of={glyphs} kind={kind} size={glyphSize} />
        ) : (
          children
        )}
      </span>
    );
  };
