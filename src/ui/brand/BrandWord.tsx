import type { CSSProperties } from 'react';
import { BrandMark } from './BrandMark.tsx';

const letters = ['V', 'o', 'r', 'l', 'a', 'n'];

/** The product's name, letter by letter, with the mark as its last letter. */
export function BrandWord({
  className,
  decorative = false,
}: {
  className?: string;
  decorative?: boolean;
}) {
  return (
    <span className={className} aria-hidden={decorative || undefined}>
      {/* Letters on their own are read as such. */}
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
