import '#unbuilt.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';
import type { MomentDetail } from './momentDetail.ts';

/** The moments of the signed-in account. */
export const useMomentStore = createSessionStore(
  (): { currentDetail?: MomentDetail } => ({
    /** The moment that is open. */
    currentDetail: undefined,
  }),
  () => ({
    /** Loads the first page of the timeline. */
    loadMoments: (): Promise<void> => Promise.resolve(),
  }),
);
