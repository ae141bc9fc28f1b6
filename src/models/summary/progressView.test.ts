/*
 * Checks how a progress message becomes the view that the user sees. Each row pairs a message in
 * JSON form with the expected fields. Waiting for the upload discards the 40 percent, 140 is cut
 * to 100, the count 2/5 takes precedence over the message "m", and without a stage or a percentage
 * the progress is indeterminate.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { MomentProcessProgressSchema } from '#schema/vorlane/moment/v1/stream_pb.ts';
import { t } from '#i18n/texts.ts';
import { progressViewFromProcessProgress } from './progressView.ts';

const stage = 'MOMENT_PROCESSING_STAGE_FETCHING_INPUT';
const detail = (name: string) => `RUN_PROGRESS_DETAIL_${name}`;

test.each([
  [
    { stage, detail: detail('WAITING'), percent: 40 },
    {
      stage: t('detail.waitingForRecordingUpload'),
      percent: 0,
      determinate: false,
      waiting_for_recording_upload: true,
    },
  ],
  [
    { stage, percent: 140, regenerating: true },
    { stage: t('stages.run.fetching_input'), percent: 100, determinate: true, regenerating: true },
  ],
  [
    { stage, detail: detail('WRITING_SUMMARY'), totalUnits: 5, completedUnits: 2, message: 'm' },
    { stage: t('stages.detail.writing_summary'), message: '2/5' },
  ],
  [{ message: 'm' }, { stage: t('stages.run.unspecified'), message: 'm', determinate: false }],
])('shows the progress %j', (progress, view) => {
  const message = fromJson(MomentProcessProgressSchema, progress);
  // Compares just the listed fields, so a row can leave out those it isn't about.
  expect(progressViewFromProcessProgress(message)).toMatchObject(view);
});
