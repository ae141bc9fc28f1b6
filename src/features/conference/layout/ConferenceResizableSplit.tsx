/*
 * Measures its container, turns that width and the stored ratio into pixel limits through
 * railWidth, and hands the result to CSS and to the drag handle. Each drag writes a new ratio,
 * which the next render turns back into pixels.
 */
import './layout.css';
import { type ReactNode, useState } from 'react';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { defaultRail, railWidth } from './railWidth.ts';

interface ConferenceResizableSplitProps {
  /** Names the divider. */
  label: string;
  media: ReactNode;
  reading: ReactNode;
}

/** Picture and text side by side, with a divider that the reader moves; on phones one below the other. */
export function ConferenceResizableSplit({ label, media, reading }: ConferenceResizableSplitProps) {
  const [attach, width] = useElementWidth();
  // Kept as a fraction, so the split follows the container when it changes size. The handler
  // stores the limited value: at 1200 pixels a drag to 1000 is cut to 840 and stored as 0.7.
  const [ratio, setRatio] = useState<number>();
  const { min, max, rail } = railWidth(width, ratio);
  return (
    <div
      ref={attach}
      className="vl-conference-split"
      style={{ '--vl-conf-rail': width > 0 ? `${rail}px` : `${defaultRail * 100}%` }}
    >
      {media}
      <div className="vl-conference-split__reading">
        <ResizeHandle
          edge="start"
          width={Math.round(rail)}
          min={Math.round(min)}
          max={Math.round(max)}
          keyStep={32}
          label={label}
          onResize={(wanted) => setRatio(railWidth(width, wanted / width).rail / width)}
          onReset={() => setRatio(undefined)}
        />
        {reading}
      </div>
    </div>
  );
}
