import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import type { MomentInclude } from './readingCalls.ts';
import type { MomentDetail } from './momentDetail.ts';
import { versionOf } from './versionOf.ts';

/** What has to be read of a moment to find out. */
export const tellingParts: MomentInclude[] = ['document', 'speaker_map'];

/** Whether others have changed something since the moment was read. Its transcript, which may be long, tells by its revision. */
export const isMomentOutdated = (shown: MomentDetail, found: MomentDetail): boolean =>
  versionOf(found.moment) !== versionOf(shown.moment) ||
  found.speaker_map_revision !== shown.speaker_map_revision ||
  withStructuralSharing(shown.summary_document, found.summary_document) !== shown.summary_document;
