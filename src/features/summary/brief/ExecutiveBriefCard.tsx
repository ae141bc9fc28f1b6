import '#base/unbuilt.ts';
import { type FunctionComponent, useEffect } from 'react';
import type { ExecutiveBrief } from '../model/executiveBrief.ts';

interface ExecutiveBriefCardProps {
  runId: string;
  /** Of the link that a public page was opened with. */
  shareToken?: string;
  initialBrief?: ExecutiveBrief;
  /** True once the picture can be seen, or there is none. */
  onReadyChange?: (ready: boolean) => void;
}

/** A summary as one picture. */
export const ExecutiveBriefCard: FunctionComponent<ExecutiveBriefCardProps> = ({
  runId,
  onReadyChange,
}) => {
  useEffect(() => onReadyChange?.(true), [runId, onReadyChange]);
  return null;
};
