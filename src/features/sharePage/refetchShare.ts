import { shareApi } from '#models/shares/api.ts';
import { isLinkGone } from '#models/shares/isLinkGone.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';

/** The share link that a page shows, with callbacks for its changes. */
export interface OpenLink {
  token: string;
  /** Called with the current content of the link after it was loaded again. */
  onChange: (share: SharedMomentView) => void;
  /** Called when the link no longer works. */
  onEnded: () => void;
}

/** Loads the link again, because its owner may have changed the content or ended the link. */
export const refetchShare = ({ token, onChange, onEnded }: OpenLink): Promise<void> =>
  shareApi.getShare(token).then(onChange, (failure) => {
    if (isLinkGone(failure)) onEnded();
  });
