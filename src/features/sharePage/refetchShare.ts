import { shareApi } from '#models/shares/api.ts';
import { isLinkGone } from '#models/shares/isLinkGone.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';

/** A link while somebody reads what it shows. */
export interface OpenLink {
  token: string;
  /** The link shows something else by now. */
  onChange: (share: SharedMomentView) => void;
  /** Nobody may see anything of it any more. */
  onEnded: () => void;
}

/** Its owner may have changed what it shows, or taken it back. */
export const refetchShare = ({ token, onChange, onEnded }: OpenLink): Promise<void> =>
  shareApi.getShare(token).then(onChange, (failure) => {
    if (isLinkGone(failure)) onEnded();
  });
