import { useEffect, useState } from 'react';
import { loadSummaryCapabilities } from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';

/** Returns which functions for summaries and transcripts the service supports, or undefined while loading. */
export function useSummaryCapabilities(): SummaryCapabilities | undefined {
  const [capabilities, setCapabilities] = useState<SummaryCapabilities>();
  useEffect(() => {
    let isMounted = true;
    void loadSummaryCapabilities().then((loaded) => {
      if (isMounted && loaded) setCapabilities(loaded);
    });
    return () => {
      isMounted = false;
    };
  }, []);
  return capabilities;
}
