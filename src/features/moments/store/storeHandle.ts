import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { processingJobs } from '../processing/processingJobs.ts';
import { jobTokens } from './jobTokens.ts';
import { momentWork } from './momentWork.ts';
import { keepNewerParts } from './newerParts.ts';
import type { MomentState } from './state.ts';

type Change = Partial<MomentState> | ((state: MomentState) => Partial<MomentState>);

/** The picture of a summary, asked for together with its moment. */
interface AskedBrief {
  runId: string;
  answer: Promise<ExecutiveBrief | null>;
}

/** What the actions of the store share in one session. */
export interface MomentStoreHandle {
  get: () => MomentState;
  /** The one way to write. No name and no transcript gets older by it, and nothing that was deleted comes back. */
  set: (change: Change) => void;
  /** Aborted at the end of the session. */
  session: AbortSignal;
  work: ReturnType<typeof momentWork>;
  jobs: ReturnType<typeof jobTokens>;
  processing: ReturnType<typeof processingJobs>;
  /** Who follows a moment that was just recorded. */
  watches: Map<number, AbortController>;
  /** The moment whose page is open. The control is aborted once it is neither read nor followed any more. */
  opening?: { momentId: number; control: AbortController; brief?: AskedBrief };
}

/** Rows that are as they were stay the same objects, and so does a list of them: nothing is drawn again for it. */
function keepEqualMoments(known: Moment[], next: Moment[]): Moment[] {
  const before = new Map(known.map((moment) => [moment.id, moment]));
  const rows = next.map((moment) => withStructuralSharing(before.get(moment.id), moment));
  const isEqual = rows.length === known.length && rows.every((row, index) => row === known[index]);
  return isEqual ? known : rows;
}

export function createStoreHandle(
  write: (change: (state: MomentState) => Partial<MomentState>) => void,
  get: () => MomentState,
  session: AbortSignal,
): MomentStoreHandle {
  const work = momentWork(session);
  const set = (change: Change) =>
    write((state) => {
      const wanted = typeof change === 'function' ? change(state) : change;
      const kept = work.withoutDeleted(keepNewerParts(wanted, state), state);
      if (!kept.moments) return kept;
      return { ...kept, moments: keepEqualMoments(state.moments, kept.moments) };
    });
  return {
    get,
    set,
    session,
    work,
    jobs: jobTokens(set),
    processing: processingJobs(),
    watches: new Map(),
  };
}
