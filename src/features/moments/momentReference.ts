import '#base/unbuilt.ts';
import type { MomentDetail } from './momentDetail.ts';

/** Whether the assistant can read the moment. */
export const isMomentReadyAsReference = (_detail?: MomentDetail): boolean => false;
