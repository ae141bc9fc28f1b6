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

/** Whether a text has more lines than are shown. */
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
    // The observer fires once at the start, after the layout. Reading the size then causes no extra layout.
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
  /** The text in `children`. After a change, the text has to be measured again. */
  text: string;
  lines: number;
  /** Styles that hide the rest of the text. Set for content with which the default, `line-clamp`, doesn't work. */
  clamp?: CSSProperties;
  className?: string;
  /** Attributes of the element while the text is shortened. */
  marks?: Record<`data-${string}`, string>;
  children: ReactNode;
}

/** Shows the first lines of a text, and a button for the rest if there is more. */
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
