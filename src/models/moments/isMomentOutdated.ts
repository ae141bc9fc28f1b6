import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import type { MomentDetail } from './momentDetail.ts';
import type { MomentInclude } from './readingCalls.ts';
import { versionOf } from './versionOf.ts';

/** The parts that `isMomentOutdated` needs. */
export const partsToCompare: MomentInclude[] = ['document', 'speaker_map'];

/** Whether somebody else has changed the moment since `shown` was loaded. */
export const isMomentOutdated = (shown: MomentDetail, found: MomentDetail): boolean =>
  versionOf(found.moment) !== versionOf(shown.moment) ||
  found.speaker_map_revision !== shown.speaker_map_revision ||
  withStructuralSharing(shown.summary_document, found.summary_document) !== shown.summary_document;
