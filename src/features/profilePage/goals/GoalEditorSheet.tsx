import { useState } from 'react';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { GoalForm } from './GoalForm.tsx';

interface GoalEditorSheetProps {
  /** Absent for a new one. */
  goal?: ProfileGoal;
  open: boolean;
  onClose: () => void;
}

export function GoalEditorSheet({ goal, open, onClose }: GoalEditorSheetProps) {
  const { t } = useTranslation();
  const saving = useProfileStore((store) => store.savingResource);
  const [words, setWords] = useState('');
  useOfferedWords('goal', open ? words : '');
  return (
    <FloatingSheet
      open={open}
      onClose={() => !saving && onClose()}
      title={t(goal ? 'profile.editGoal' : 'profile.newGoal')}
      // A press beside the window must not cost what was typed.
      closeOnBackdrop={false}
    >
      <GoalForm key={goal?.goal_id} goal={goal} onWords={setWords} onClose={onClose} />
    </FloatingSheet>
  );
}
