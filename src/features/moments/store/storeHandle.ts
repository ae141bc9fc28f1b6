import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { processingJobs } from '../processing/processingJobs.ts';
import { jobTokens } from './jobTokens.ts';
import { momentWork } from './momentWork.ts';
import { keepNewerParts } from './newerParts.ts';
import { type MomentState, withoutDeleted } from './state.ts';

type Change = Partial<MomentState> | ((state: MomentState) => Partial<MomentState>);

/** The executive brief that was requested together with its moment. */
interface RequestedBrief {
  runId: string;
  response: Promise<ExecutiveBrief | null>;
}

/** The state and functions that all actions of the store share. */
export interface MomentStoreHandle {
  get: () => MomentState;
  /** The only function that may change the state. It ignores outdated data and deleted moments. */
  set: (change: Change) => void;
  /** Aborted when the session ends. */
  session: AbortSignal;
  /** Cancels work on moments that have been deleted. */
  work: ReturnType<typeof momentWork>;
  /** Marks moments in the state as being processed, while any function follows their processing. */
  jobs: ReturnType<typeof jobTokens>;
  /** The processing that the user has requested on this page. */
  processing: ReturnType<typeof processingJobs>;
  /** Controllers that cancel `watchRecordedMoment`, by moment id. */
  watches: Map<number, AbortController>;
  /** The moment whose page is open. `control` cancels its requests. */
  openPage?: { momentId: number; control: AbortController; brief?: RequestedBrief };
}

/** Keeps the same objects for unchanged moments, so that React doesn't render them again. */
function keepEqualMoments(before: Moment[], next: Moment[]): Moment[] {
  if (next === before) return before;
  const rowsBefore = new Map(before.map((moment) => [moment.id, moment]));
  const rows = next.map((moment) => withStructuralSharing(rowsBefore.get(moment.id), moment));
  const isEqual =
    rows.length === before.length && rows.every((row, index) => row === before[index]);
  return isEqual ? before : rows;
}

export function createStoreHandle(
  write: (change: (state: MomentState) => Partial<MomentState>) => void,
  get: () => MomentState,
  session: AbortSignal,
): MomentStoreHandle {
  const work = momentWork(session);
  const set = (change: Change) =>
    write((state) => {
      const changed = typeof change === 'function' ? change(state) : change;
      const newest = keepNewerParts({ ...state, ...changed }, state);
      const next = withoutDeleted(newest, state, work.deleted);
      return { ...next, moments: keepEqualMoments(state.moments, next.moments) };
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
