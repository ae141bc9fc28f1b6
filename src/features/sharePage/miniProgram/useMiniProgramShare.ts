import { useEffect } from 'react';
import { miniProgramShareTitle, postMiniProgramShare } from '#hosts/miniProgramBridge.ts';

/** What the mini program passes on when somebody forwards the page. */
export interface ShareCard {
  title: string;
  path: string;
}

/** Tells the mini program what its own share menu offers, for as long as the page shows it. */
export function useMiniProgramShare(card?: ShareCard): void {
  const { title, path } = card ?? {};
  useEffect(() => {
    if (title === undefined || path === undefined) return undefined;
    const share = { title: miniProgramShareTitle(title), path, imageUrl: null };
    void postMiniProgramShare(share);
    return () => void postMiniProgramShare(null);
  }, [title, path]);
}
