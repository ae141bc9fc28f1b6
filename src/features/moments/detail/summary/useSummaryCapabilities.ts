import { useEffect, useState } from 'react';
import { loadSummaryCapabilities } from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';

/** What the service can do with conversations; nothing until it has told. */
export function useSummaryCapabilities(): SummaryCapabilities | undefined {
  const [capabilities, setCapabilities] = useState<SummaryCapabilities>();
  useEffect(() => {
    let wanted = true;
    void loadSummaryCapabilities().then((loaded) => {
      if (wanted && loaded) setCapabilities(loaded);
    });
    return () => {
      wanted = false;
    };
  }, []);
  return capabilities;
}
