import type { ReactNode } from 'react';
import '#ui/palette/personPalette.ts';

interface MockLineProps {
  /** Its place in the transcript; none for the line that is still being spoken. */
  index?: number;
  speaker?: string;
  /** Of the person palette. */
  tone?: number;
  badge?: ReactNode;
  lang?: string;
  children: ReactNode;
}

export const MockLine = ({ index, speaker, tone, badge, lang, children }: MockLineProps) => (
  <div className="vl-mock__line">
    {speaker && (
      <p className="flex items-center gap-2 text-xs font-medium">
        <span className={`vl-tone--c${tone}`}>{speaker}</span>
        {badge}
      </p>
    )}
    <p className="vl-mock__bubble" data-line={index} lang={lang}>
      {children}
    </p>
  </div>
);
