import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { shareApi } from '#models/shares/api.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { summaryRunsApi } from '../runs/api.ts';

export interface BriefSource {
  /** That wrote the summary. A visitor has only the link. */
  runId?: string;
  /** Where the page may have asked for it already. */
  load?: (runId: string) => Promise<ExecutiveBrief | null>;
  /** Of the link that a public page was opened with. */
  shareToken?: string;
  /** What came along with that page. */
  initialBrief?: ExecutiveBrief;
  /** Changes whenever somebody has corrected the summary. */
  corrected?: string;
}

/** Loads the picture of a summary, and follows it until it can be seen. */
export function useBrief({
  runId,
  load = summaryRunsApi.getExecutiveBrief,
  shareToken,
  initialBrief,
  corrected,
}: BriefSource) {
  const [attempt, setAttempt] = useState(0);
  const isGiven = shareToken !== undefined && attempt === 0;
  const loaded = useLoaded(isGiven ? undefined : `${shareToken ?? runId}/${attempt}`, async () =>
    shareToken === undefined ? load(runId!) : (await shareApi.getShare(shareToken)).executive_brief,
  );
  const refresh = useEffectEvent(() => void loaded.refresh());
  const pictured = useRef(corrected);
  useEffect(() => {
    if (pictured.current === corrected) return;
    pictured.current = corrected;
    refresh();
  }, [corrected]);
  const brief = (isGiven ? initialBrief : loaded.value) ?? undefined;
  const [picture, setPicture] = useState<{ of?: ExecutiveBrief; isBroken?: boolean }>({});
  const isSettled = brief !== undefined && picture.of === brief;
  const failed = loaded.error !== undefined || (isSettled && picture.isBroken === true);

  return {
    brief,
    failed,
    cause: loaded.error,
    loading: loaded.loading,
    reload: () => setAttempt(attempt + 1),
    showPicture: () => setPicture({ of: brief }),
    breakPicture: () => setPicture({ of: brief, isBroken: true }),
  };
}
