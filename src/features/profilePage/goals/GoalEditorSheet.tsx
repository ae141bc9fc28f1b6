/*
 * Shows the goal form in a sheet, with a title that depends on whether a goal is given.
 */
import type { ProfileGoal } from '#features/profile/goal.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { GoalForm } from './GoalForm.tsx';

interface GoalEditorSheetProps {
  /** Undefined for a new goal. */
  goal?: ProfileGoal;
  open: boolean;
  onClose: () => void;
}

export function GoalEditorSheet({ goal, open, onClose }: GoalEditorSheetProps) {
  const { t } = useTranslation();
  // Kept here and not in the form, because the sheet has to know about a running save too. The
  // form gets the same flag and runner.
  const [saving, saveAlone] = useOneAtATime();
  const title = t(goal ? 'profile.editGoal' : 'profile.newGoal');
  return (
    <EditorSheet hidesWhileSaving title={title} open={open} saving={saving} onClose={onClose}>
      <GoalForm goal={goal} saving={saving} saveAlone={saveAlone} onClose={onClose} />
    </EditorSheet>
  );
}
