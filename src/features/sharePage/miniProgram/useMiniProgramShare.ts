import { useEffect } from 'react';
import { miniProgramShareTitle, postMiniProgramShare } from '#hosts/miniProgramBridge.ts';

/** Title and path that the mini program sends when the user forwards the page. */
export interface ShareCard {
  title: string;
  path: string;
}

/** Sets what the share menu of the mini program sends while the component is mounted. */
export function useMiniProgramShare(card?: ShareCard): void {
  const { title, path } = card ?? {};
  useEffect(() => {
    if (title === undefined || path === undefined) return undefined;
    const share = { title: miniProgramShareTitle(title), path, imageUrl: null };
    void postMiniProgramShare(share);
    return () => void postMiniProgramShare(null);
  }, [title, path]);
}
