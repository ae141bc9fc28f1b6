import type { ProjectReference } from '#features/projects/records.ts';
import type { TextKey } from '#i18n/keys.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import type { useProjectChanges } from '../frame/useProjectChanges.ts';
import { takeOutRecordings } from './memberRecordings.ts';

interface MemberLeaving {
  project: ProjectReference;
  /** The ids of the recordings that the member has added to the project. */
  recordings: readonly number[];
  title: string;
  /** Explains what happens when the member leaves. */
  description: string;
  warning?: string;
  /** Label of the checkbox for also removing the recordings. Only shown if there are any. */
  takeAlong: string;
  confirmLabel: string;
  /** Ends the membership. */
  leave: () => Promise<unknown>;
  /** The message after the member has left. */
  done: TextKey;
}

/**
 * Asks before a member leaves a project, and whether their recordings leave it, too. Resolves to whether the member has
 * left.
 */
export function confirmMemberLeaving(
  changeIfSure: ReturnType<typeof useProjectChanges>['changeIfSure'],
  { project, recordings, leave, done, ...question }: MemberLeaving,
): Promise<boolean> {
  // Set by the checkbox in the dialog.
  let takesRecordings = false;
  const description = (
    <div className="grid gap-3">
      {question.description}
      {question.warning && <p>{question.warning}</p>}
      {recordings.length > 0 && (
        <Checkbox onChange={(isChecked) => void (takesRecordings = isChecked)}>
          {question.takeAlong}
        </Checkbox>
      )}
    </div>
  );
  return changeIfSure(
    { title: question.title, description, confirmLabel: question.confirmLabel },
    {
      async work() {
        if (takesRecordings) await takeOutRecordings(project, recordings);
        await leave();
      },
      done,
    },
  );
}
