import { readShare } from '#features/sharePage/readShare.ts';
import { meetingSegments, shareDemoSummaryDocument } from './sampleDocument.ts';
import { recordingCredit, sampleDuration } from './sampleRecording.ts';

/** What the service would answer to whoever follows a link to the sample meeting. */
export const buildDemoShare = () =>
  readShare({
    moment: {
      title: shareDemoSummaryDocument.title,
      type: 'MOMENT_TYPE_CONVERSATION',
      durationSec: sampleDuration,
    },
    document: shareDemoSummaryDocument,
    // Nobody has written down what is said in the recording of the real meeting.
    ...(!recordingCredit && { transcript: { segments: meetingSegments } }),
    recordingAvailable: true,
  });
