import { useContext } from 'react';
import type { EvidenceSource } from '#models/summary/records.ts';
import { SourceResolverContext } from './sourceJump.ts';

/** Returns the evidence with its texts, even if the summary contains only the positions. */
export function useResolvedSources(sources: readonly EvidenceSource[]): EvidenceSource[] {
  const resolve = useContext(SourceResolverContext);
  return sources.map((source) => resolve?.(source) ?? source);
}
