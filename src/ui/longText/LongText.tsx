import { memo, type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { splitLongText } from './splitLongText.ts';

interface LongTextProps {
  text: string;
  /** Number of characters that can be rendered at once without blocking the page. */
  atOnce: number;
  /**
   * Renders a piece of the text. Must be the same function in each render, because otherwise all pieces render again.
   */
  draw?: (piece: string) => ReactNode;
}

const asItIs = (piece: string): ReactNode => piece;

/** A block of its own, so that the browser needn't lay out this piece again when another piece follows. */
const Piece = memo(function Piece({ text, draw }: { text: string; draw: typeof asItIs }) {
  return <span className="block">{draw(text)}</span>;
});

function Pieces({ text, atOnce, draw = asItIs }: LongTextProps) {
  const pieces = useMemo(() => splitLongText(text, atOnce), [text, atOnce]);
  const [count, setCount] = useState(1);
  const end = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    if (!end.current) return undefined;
    const observer = new IntersectionObserver(
      (entries) => entries.some(({ isIntersecting }) => isIntersecting) && setCount(count + 1),
      { rootMargin: '1000px' },
    );
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [count]);
  return (
    <>
      {pieces.slice(0, count).map((piece, index) => (
        <Piece key={index} text={piece} draw={draw} />
      ))}
      {count < pieces.length && <span ref={end}>…</span>}
    </>
  );
}

/** Renders a text of any length. A very long text is rendered piece by piece as the user scrolls down. */
export function LongText({ text, atOnce, draw = asItIs }: LongTextProps) {
  return text.length <= atOnce ? draw(text) : <Pieces text={text} atOnce={atOnce} draw={draw} />;
}
