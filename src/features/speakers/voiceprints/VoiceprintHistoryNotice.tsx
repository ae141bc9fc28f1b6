/*
 * Picks the first task in the history store's order that has changed recordings, and shows it as a
 * card. The card closes by itself or by its button, and both ways dismiss the task in the store.
 * The selector then finds the next task, so several tasks appear one after another rather than
 * together.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { VoiceprintHistoryReconciliation } from '#models/speakers/voiceprintHistory.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useReadFor } from '#ui/environment/useReadFor.ts';
import { CheckIcon, CircleAlertIcon, ClockIcon, LoaderCircleIcon, XIcon } from '#ui/icons/icons.ts';
import { useVoiceprintHistoryStore } from './historyStore.ts';

/**
 * Counted for each card anew, since every task gets its own card.
 */
const secondsOnPage = 5;

/** Whether the service has changed earlier recordings after a change of voiceprints. */
const hasChangedRecordings = (task: VoiceprintHistoryReconciliation): boolean =>
  task.stage !== 'superseded' &&
  task.accepted_speakers + task.summary_updated_moments + task.kg_synced_moments > 0;

/**
 * Compared by identity in `HistoryCard`, which draws a red border for `looks.failed`, so use these
 * objects themselves and not copies.
 */
const looks = {
  queued: { Icon: ClockIcon, tone: 'text-muted' },
  running: { Icon: LoaderCircleIcon, tone: 'text-accent motion-safe:animate-spin' },
  failed: { Icon: CircleAlertIcon, tone: 'text-danger' },
  completed: { Icon: CheckIcon, tone: 'text-success' },
};

/**
 * Chooses icon, title and detail by stage. With 2 updated summaries and 1 failure,
 * `completed_with_errors` gives the detail 'Updated summaries: 2, failed: 1'. A failed task has no
 * detail, and the card then leaves out the second line.
 */
function useStageTexts({ stage, ...task }: VoiceprintHistoryReconciliation) {
  const { t } = useTranslation();
  const counts = { count: task.summary_updated_moments, failed: task.failed_count };
  switch (stage) {
    case 'completed':
      return {
        look: looks.completed,
        title: t('voiceprintHistory.completed'),
        detail: t('voiceprintHistory.completedDetail', counts),
      };
    case 'completed_with_errors':
      return {
        look: looks.failed,
        title: t('voiceprintHistory.completedWithErrors'),
        detail: t('voiceprintHistory.completedWithErrorsDetail', counts),
      };
    case 'failed':
    case 'superseded':
      return { look: looks.failed, title: t('voiceprintHistory.failed') };
    // The remaining stages are those still in progress. Their name becomes part of the text key,
    // so a new stage needs a text under `voiceprintHistory.stage`.
    default:
      return {
        look: stage === 'queued' ? looks.queued : looks.running,
        title: t('voiceprintHistory.updating'),
        detail: t(`voiceprintHistory.stage.${stage}`),
      };
  }
}

interface HistoryCardProps {
  task: VoiceprintHistoryReconciliation;
  onClose: () => void;
}

function HistoryCard({ task, onClose }: HistoryCardProps) {
  const { t } = useTranslation();
  const { look, title, detail } = useStageTexts(task);
  // The returned ref must be on the card's element. The hook gets the same `onClose` as the
  // button.
  const card = useReadFor(secondsOnPage, onClose);
  const { Icon, tone } = look;
  // The role depends on the stage but the border on the look. So `completed_with_errors` has a red
  // border and is still a polite status, while only `failed` is an alert that interrupts a screen
  // reader.
  return (
    <section
      ref={card}
      role={task.stage === 'failed' ? 'alert' : 'status'}
      data-passing=""
      className={cn(
        'vl-card flex items-start gap-3 py-3 pr-3 pl-4 text-sm shadow-lg',
        look === looks.failed && 'border-danger',
      )}
    >
      <Icon size={18} aria-hidden className={cn('mt-0.5 shrink-0', tone)} />
      <div className="min-w-0 flex-1">
        <p className="font-medium text-ink">{title}</p>
        {detail && <p className="text-muted">{detail}</p>}
      </div>
      <IconButton aria-label={t('voiceprintHistory.close')} onClick={onClose}>
        <XIcon size={16} />
      </IconButton>
    </section>
  );
}

/** Shows for a few seconds how a new voiceprint changes earlier recordings. */
export function VoiceprintHistoryNotice() {
  // An id in `order` may have no task, hence the check before the counts are read. The task's id
  // is the card's key, so that the next task mounts a new card instead of inheriting the time that
  // the previous one has used up.
  const task = useVoiceprintHistoryStore(({ order, tasks }) =>
    order.map((id) => tasks[id]).find((each) => each && hasChangedRecordings(each)),
  );
  if (!task) return null;
  return (
    <HistoryCard
      key={task.reconciliation_id}
      task={task}
      onClose={() => useVoiceprintHistoryStore.getState().dismiss(task.reconciliation_id)}
    />
  );
}
