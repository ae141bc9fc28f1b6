import type { ReactNode } from 'react';
import '#ui/palette/personPalette.ts';

interface MockLineProps {
  /** Index of the line in the transcript. Undefined for the line that is still being spoken. */
  index?: number;
  speaker?: string;
  /** Number of the speaker's colour. */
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
