import { type RefObject, useLayoutEffect, useRef } from 'react';
import { connectorPath } from './connectorPath.ts';
import type { MockStep } from './mockSteps.ts';

interface ConnectorProps {
  frame: RefObject<HTMLElement | null>;
  /** What was shown last. */
  step: MockStep;
}

/** Leads from what was said to what became of it. */
export function Connector({ frame, step }: ConnectorProps) {
  const curve = useRef<SVGPathElement>(null);
  useLayoutEffect(() => {
    curve.current!.setAttribute('d', connectorPath(frame.current!, step) ?? '');
  }, [frame, step]);
  return (
    <svg className="vl-mock__connector" aria-hidden>
      <path ref={curve} pathLength={1} />
    </svg>
  );
}
