import { readShare } from '#features/sharePage/readShare.ts';
import { meetingSegments, shareDemoSummaryDocument } from './sampleDocument.ts';
import { recordingCredit, sampleDuration } from './sampleRecording.ts';

/** Returns the sample meeting in the same form as a meeting that was loaded through a share link. */
export const buildDemoShare = () =>
  readShare({
    moment: {
      title: shareDemoSummaryDocument.title,
      type: 'MOMENT_TYPE_CONVERSATION',
      durationSec: sampleDuration,
    },
    document: shareDemoSummaryDocument,
    // There is a transcript only for the recording with synthetic voices.
    ...(!recordingCredit && { transcript: { segments: meetingSegments } }),
    recordingAvailable: true,
  });
