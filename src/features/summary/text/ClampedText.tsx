import {
  type CSSProperties,
  type ReactNode,
  useRef,
  type RefObject,
  useEffect,
  useState,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useClampToggle } from './useClampToggle.ts';
import './summaryText.css';

/** Whether a text has more lines than it shows. While it is shown whole, the last answer stays. */
function useOverflowCheck(
  block: RefObject<HTMLElement | null>,
  expanded: boolean,
  text: string,
  lines: number,
): boolean {
  const [overflowing, setOverflowing] = useState(false);
  useEffect(() => {
    const element = block.current!;
    if (expanded) return undefined;
    // It calls as soon as it observes, and after the layout.
    const observer = new ResizeObserver(() =>
      setOverflowing(element.scrollHeight > element.clientHeight + 1),
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [block, expanded, text, lines]);
  return overflowing;
}

const lineClamp = (lines: number): CSSProperties => ({
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: lines,
  overflow: 'hidden',
});

interface ClampedTextProps {
  /** What the children show: another text may need another number of lines. */
  text: string;
  lines: number;
  /** Cuts the block off after that many lines, where it cannot be drawn line by line. */
  clamp?: CSSProperties;
  className?: string;
  /** Marks the block while its end is hidden. */
  marks?: Record<`data-${string}`, string>;
  children: ReactNode;
}

/** Shows the first lines of a text, and a button for the others when there are any. */
export function ClampedText({
  text,
  lines,
  clamp = lineClamp(lines),
  className,
  marks,
  children,
}: ClampedTextProps) {
  const { t } = useTranslation();
  const element = useRef<HTMLDivElement>(null);
  const [expanded, toggle] = useClampToggle(element);
  const overflowing = useOverflowCheck(element, expanded, text, lines);
  return (
    <div>
      <div
        ref={element}
        className={cn('vl-clamp', className)}
        style={expanded ? undefined : clamp}
        {...(expanded ? undefined : marks)}
      >
        {children}
      </div>
      {overflowing && (
        <button
          type="button"
          className="vl-clamp-toggle vl-reach"
          aria-expanded={expanded}
          onClick={toggle}
        >
          {t(expanded ? 'summary.collapseText' : 'summary.expandText')}
        </button>
      )}
    </div>
  );
}
