import { cn } from '#ui/base/cn.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';
import { Glyph, type Glyphs } from './Glyph.tsx';

/**
 * Creates the component that draws the icon of a summary section. Sections without an icon in this skin keep the
 * standard icon.
 */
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
