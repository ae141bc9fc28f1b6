import { useContext } from 'react';
import type { EvidenceSource } from '#models/summary/records.ts';
import { SourceResolverContext } from './sourceJump.ts';

/** Evidence with its words, also where a summary tells only the place. */
export function useResolvedSources(sources: readonly EvidenceSource[]): EvidenceSource[] {
  const resolve = useContext(SourceResolverContext);
  return sources.map((source) => resolve?.(source) ?? source);
}
