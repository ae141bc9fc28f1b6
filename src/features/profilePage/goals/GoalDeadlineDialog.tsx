/*
 * Opens a sheet with a deadline picker for one goal and hands the picked deadline to the parent as
 * a patch. The dialog owns the busy flag and the runner, because the sheet must refuse to close
 * while the form is saving. The form holds the picked value and closes the sheet itself after a
 * successful save.
 */
import { useState } from 'react';
import type { ProfileGoal } from '#features/profile/goal.ts';
import type { ProfileGoalStatePatch } from '#features/profile/profileCalls.ts';
import { useTranslation } from '#i18n/texts.ts';
import { type RunAlone, useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { DeadlinePicker } from '#ui/calendar/DeadlinePicker.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useToast } from '#ui/toast/useToast.ts';

interface DeadlineFormProps {
  goal: ProfileGoal;
  /** Saves the change, and shows an error if that fails. Resolves with whether the change was saved. */
  onUpdate: (patch: ProfileGoalStatePatch) => Promise<boolean>;
  onClose: () => void;
}

function DeadlineForm({
  goal,
  onUpdate,
  onClose,
  busy,
  run,
}: DeadlineFormProps & { busy: boolean; run: RunAlone }) {
  const { t } = useTranslation();
  const show = useToast();
  // Read from the goal only when the form is mounted. The form's key is the goal's id, so another
  // goal starts with its own deadline.
  const [deadline, setDeadline] = useState(goal.due_at);

  async function save() {
    // The negated comparison also rejects a deadline that can't be parsed, because comparing NaN
    // gives false. An empty deadline skips the check, as it removes the deadline.
    if (deadline && !(Date.parse(deadline) > Date.now())) {
      show(t('profile.goalDeadline.future'), 'error');
      return;
    }
    // Null asks for the removal explicitly. After a failure the sheet stays open and keeps the
    // picked value.
    if (!(await onUpdate({ due_at: deadline ?? null }))) return;
    show(t('profile.goalDeadline.saved'), 'success');
    onClose();
  }

  return (
    <div className="grid gap-4">
      <div>
        <p className="font-medium wrap-anywhere">{goal.title}</p>
        <p className="text-muted">{t('profile.goalDeadline.hint')}</p>
      </div>
      <DeadlinePicker value={deadline} disabled={busy} onChange={setDeadline} />
      <SheetActions
        busy={busy}
        disabled={!goal.etag || deadline === goal.due_at}
        onCancel={onClose}
        onConfirm={() => void run(save)}
      />
    </div>
  );
}

interface GoalDeadlineDialogProps extends Omit<DeadlineFormProps, 'goal'> {
  /** The dialog is open while this is set. */
  goal?: ProfileGoal;
}

/** Lets the user change or remove the deadline of a goal. */
export function GoalDeadlineDialog({ goal, onUpdate, onClose }: GoalDeadlineDialogProps) {
  const { t } = useTranslation();
  const [busy, run] = useOneAtATime();
  return (
    <FloatingSheet
      open={goal !== undefined}
      onClose={() => !busy && onClose()}
      title={t('profile.goalDeadline.change')}
      className="vl-sheet--fit"
    >
      {goal && <DeadlineForm key={goal.goal_id} {...{ goal, onUpdate, onClose, busy, run }} />}
    </FloatingSheet>
  );
}
