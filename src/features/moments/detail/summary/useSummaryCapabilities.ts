import { loadSummaryCapabilities } from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** Returns which functions for summaries and transcripts the service supports, or undefined while loading. */
export function useSummaryCapabilities(): SummaryCapabilities | undefined {
  return useLoaded('capabilities', loadSummaryCapabilities).value ?? undefined;
}
