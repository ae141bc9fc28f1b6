import type { TextKey } from '#i18n/keys.ts';
import {
  isLiveSummaryIncomplete,
  type LiveSummaryModel,
  type LiveSummaryProgress,
} from '#models/liveSummary/model.ts';

/** If the service has reported no progress for this time, the summary counts as late. */
const lateAfterMs = 15_000;

type Activity = LiveSummaryProgress['state'] | 'delayed' | 'unknown';

/** The state of a live summary as the user sees it. */
export interface LiveSummaryPresentation {
  activity: Activity;
  incomplete: boolean;
  labels: TextKey[];
  tone: 'normal' | 'warning' | 'danger';
}

const activityLabels: Partial<Record<Activity, TextKey>> = {
  generating: 'record.liveSummaryGenerating',
  retrying: 'record.liveSummaryRetrying',
  failed: 'record.liveSummaryFailed',
  delayed: 'record.liveSummaryDelayed',
};

function hasPendingInput({ progress, nativeProgress: native }: LiveSummaryModel): boolean {
  if (native) return native.accepted_input_sequence > native.evaluated_input_sequence;
  return (
    progress !== undefined && progress.received_input_revision > progress.processed_input_revision
  );
}

function activityOf(model: LiveSummaryModel, live: boolean, now: number): Activity {
  const report = model.nativeProgress ?? model.progress;
  if (!report) return 'unknown';
  const isWorking =
    report.state === 'generating' ||
    report.state === 'retrying' ||
    (report.state === 'waiting' && hasPendingInput(model));
  return live && isWorking && now - report.updated_at > lateAfterMs ? 'delayed' : report.state;
}

function stateLabel({ final, interrupted, desynced }: LiveSummaryModel): TextKey | undefined {
  if (final) return 'record.liveSummaryFinal';
  if (interrupted) return 'record.liveSummaryInterrupted';
  return desynced ? 'record.liveSummaryResyncing' : undefined;
}

function toneOf(activity: Activity, incomplete: boolean): LiveSummaryPresentation['tone'] {
  if (activity === 'failed') return 'danger';
  return incomplete || activity === 'retrying' || activity === 'delayed' ? 'warning' : 'normal';
}

const isGiven = (label: TextKey | undefined): label is TextKey => label !== undefined;

/**
 * Returns what the user sees about the state of a live summary. `live` is set while the recording runs, and `now` is
 * the current time in milliseconds.
 */
export function liveSummaryPresentation(
  model: LiveSummaryModel,
  live: boolean,
  now: number,
): LiveSummaryPresentation {
  const activity = activityOf(model, live, now);
  const incomplete = isLiveSummaryIncomplete(model);
  const activityTexts = [
    activityLabels[activity],
    incomplete ? ('record.liveSummaryIncomplete' as const) : undefined,
  ].filter(isGiven);
  return {
    activity,
    incomplete,
    labels: activityTexts.length > 0 ? activityTexts : [stateLabel(model)].filter(isGiven),
    tone: toneOf(activity, incomplete),
  };
}
