/*
 * Draws the curve between a transcript line and a summary point. The path is measured from the DOM
 * in a layout effect, so it is set before the browser paints.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { connectorPath } from './connectorPath.ts';
import type { MockNodeStep } from './mockSteps.ts';

interface ConnectorProps {
  frame: RefObject<HTMLElement | null>;
  node: MockNodeStep;
}

/** Leads from what was said to what became of it. */
export function Connector({ frame, node }: ConnectorProps) {
  const curve = useRef<SVGPathElement>(null);
  useLayoutEffect(() => {
    // The frame must already be mounted here. If the line or the point isn't found, the path is
    // empty and nothing is drawn.
    curve.current!.setAttribute('d', connectorPath(frame.current!, node) ?? '');
  }, [frame, node]);
  return (
    <svg className="vl-mock__connector" aria-hidden>
      <path ref={curve} pathLength={1} />
    </svg>
  );
}
