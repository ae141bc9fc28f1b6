import type { CSSProperties } from 'react';
import { BrandMark } from './BrandMark.tsx';

const letters = ['V', 'o', 'r', 'l', 'a', 'n'];

/** The product's name, whose letters appear one after another. The logo takes the place of the last letter. */
export function BrandWord({
  className,
  decorative = false,
}: {
  className?: string;
  decorative?: boolean;
}) {
  return (
    <span className={className} aria-hidden={decorative || undefined}>
      {/* Screen readers would read the letters one by one, so they get the name as a whole. */}
      <span className="sr-only">Vorlane</span>
      <span className="vl-brand-word" aria-hidden>
        {letters.map((letter, index) => (
          <span
            key={letter}
            className="vl-brand-word__char"
            style={{ '--t': index / 5 } as CSSProperties}
          >
            {letter}
          </span>
        ))}
        <span className="vl-brand-word__char vl-brand-word__mark">
          <BrandMark />
        </span>
      </span>
    </span>
  );
}
