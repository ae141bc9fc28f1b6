import { memo, type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { splitLongText } from './splitLongText.ts';

interface LongTextProps {
  text: string;
  /** How many characters are drawn at once without holding up the page. */
  atOnce: number;
  /** Draws a piece. It must stay the same function. */
  draw?: (piece: string) => ReactNode;
}

const asItIs = (piece: string): ReactNode => piece;

/** A piece is laid out by itself, whatever follows it. */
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
      {pieces.slice(0, count).map((piece, place) => (
        <Piece key={place} text={piece} draw={draw} />
      ))}
      {count < pieces.length && <span ref={end}>…</span>}
    </>
  );
}

/** A text of any length. The beginning of a very long one is there at once, the rest as its reader comes near. */
export function LongText({ text, atOnce, draw = asItIs }: LongTextProps) {
  return text.length <= atOnce ? draw(text) : <Pieces text={text} atOnce={atOnce} draw={draw} />;
}
