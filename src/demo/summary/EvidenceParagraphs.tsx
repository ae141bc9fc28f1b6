/*
 * Keeps a list of transcript lines and the id of the line last jumped to. The hook owns the ref
 * and the id, and the component has to receive both, because `jump` searches inside the list that
 * the ref points to.
 */
import { type ReactNode, useRef, useState } from 'react';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { cn } from '#ui/base/cn.ts';

/** Returns the transcript line to highlight, and a function that jumps to a line. */
export function useEvidenceLines() {
  const list = useRef<HTMLOListElement>(null);
  const [shown, setShown] = useState<string>();
  function jump(segmentId: string): void {
    setShown(segmentId);
    // Ids can hold quotes or other characters that would break the selector, hence the escape.
    const line = list.current?.querySelector<HTMLElement>(`[data-line="${CSS.escape(segmentId)}"]`);
    // Focus would scroll by itself, so that is turned off and the next call moves the list only as
    // far as needed.
    line?.focus({ preventScroll: true });
    line?.scrollIntoView({ block: 'nearest' });
  }
  return { list, shown, jump };
}

interface EvidenceParagraphsProps extends Omit<ReturnType<typeof useEvidenceLines>, 'jump'> {
  label: string;
  lines: readonly LiveTranscriptSegment[];
  children: (line: LiveTranscriptSegment) => ReactNode;
}

/** Shows transcript lines to which a summary can link. */
export const EvidenceParagraphs = ({
  list,
  shown,
  label,
  lines,
  children,
}: EvidenceParagraphsProps) => (
  <ol ref={list} aria-label={label} className="grid gap-1 text-sm">
    {lines.map((line) => (
      <li
        key={line.id}
        tabIndex={-1}
        data-line={line.id}
        className={cn(
          'rounded-md px-3 py-2 text-muted transition-colors',
          line.id === shown && 'bg-accent-soft text-ink',
        )}
      >
        <b className="font-semibold">{line.speaker}</b> {children(line)}
      </li>
    ))}
  </ol>
);
