import { useState } from 'react';
import { shareApi } from '#models/shares/api.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { summaryRunsApi } from '../runs/api.ts';

export interface BriefSource {
  /** Id of the run that wrote the summary. Undefined on a shared page. */
  runId?: string;
  /** Loads the picture. The page can pass its own function if it may have requested the picture already. */
  load?: (runId: string) => Promise<ExecutiveBrief | null>;
  /** Token of the link. Only set on a shared page. */
  shareToken?: string;
  /** The picture that was loaded together with a shared page. */
  initialBrief?: ExecutiveBrief;
  /** Changes with each correction of the summary. The picture is then loaded again. */
  corrected?: string;
}

/** Loads the picture of a summary, and remembers whether the browser can show it. */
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
  useOnChange(corrected, () => void loaded.refresh());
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
