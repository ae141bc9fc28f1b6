/*
 * Edits a new or an existing goal and saves it through the profile store. The fields come from the
 * stored goal if the profile has it, and otherwise from the goal in the props. On submit, the
 * texts are trimmed and a single store call is run, which updates the goal if it is stored and
 * creates it if not. The form closes only after a successful save, so a failure leaves the input
 * in place.
 */
import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import type { ProfileGoal } from '#features/profile/goal.ts';
import type { ProfileGoalInput } from '#features/profile/profileCalls.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { RunAlone } from '#ui/base/useOneAtATime.ts';
import { DeadlinePicker } from '#ui/calendar/DeadlinePicker.tsx';
import { Form } from '#ui/form/Form.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';

const kinds = ['one_time', 'habit', 'milestone'] as const;
const statuses = ['active', 'paused', 'completed'] as const;

/**
 * There is no tab for an unspecified kind, so it is shown as a one-time goal, like a missing one.
 * `inputOf` uses this too, so saving such a goal also stores the kind `one_time`.
 */
const shownKind = (kind: ProfileGoal['kind'] = 'one_time') =>
  kind === 'unspecified' ? 'one_time' : kind;

/**
 * Returns the fields to save. Saving replaces the whole goal, so the progress is included although the form doesn't
 * show it.
 */
function inputOf(goal?: ProfileGoal): ProfileGoalInput {
  // Without a target, or with a target of 0, all three progress fields are left out together.
  const progress = goal?.progress_target
    ? {
        progress_current: goal.progress_current,
        progress_target: goal.progress_target,
        progress_unit: goal.progress_unit,
      }
    : {};
  return {
    title: goal?.title ?? '',
    description: goal?.description,
    kind: shownKind(goal?.kind),
    status: goal?.status ?? 'active',
    due_at: goal?.due_at,
    ...progress,
  };
}

/**
 * `Value` ties the tabs, the chosen value and the callback to the same set of strings.
 */
interface ChoiceProps<Value extends string> {
  label: string;
  value: Value;
  tabs: { value: Value; label: string }[];
  onChange: (value: Value) => void;
  /** Explains the chosen value. */
  hint: string;
}

/**
 * `tabs` holds every prop except the hint, so `SegmentedTabs` also receives the label that is
 * shown above it.
 */
const Choice = <Value extends string>({ hint, ...tabs }: ChoiceProps<Value>) => (
  <div className="grid gap-1.5">
    <span className="vl-label">{tabs.label}</span>
    <SegmentedTabs {...tabs} />
    <p className="text-xs text-muted">{hint}</p>
  </div>
);

interface GoalFormProps {
  /** Undefined for a new goal. */
  goal?: ProfileGoal;
  saving: boolean;
  /** Runs the save of this form. The form can't be edited until the save has ended. */
  saveAlone: RunAlone;
  onClose: () => void;
}

export function GoalForm({ goal, saving, saveAlone, onClose }: GoalFormProps) {
  const { t } = useTranslation();
  const withErrorToast = useChangeWithErrorToast();
  const { profile, savingIds, createGoal, updateGoal } = useProfileStore();
  /** Undefined if another device has deleted the goal. Saving then creates it again. */
  const storedGoal = profile?.goals.find(({ goal_id }) => goal_id === goal?.goal_id);
  // Fields and etag are taken from the same stored goal. For a new or deleted goal the etag is
  // undefined.
  const { form, change, submit } = useSharedForm(inputOf(storedGoal ?? goal), storedGoal?.etag, [
    'title',
    'description',
  ]);
  const { title, description = '', kind, status, due_at } = form;
  // Created once per mounted form, so a second attempt after a failed creation passes the same id
  // to `createGoal`.
  const [formId] = useState(randomUuid);
  // The form is also busy while the store lists this goal as being saved, even if that save was
  // started elsewhere.
  const busy = saving || (storedGoal !== undefined && savingIds.includes(storedGoal.goal_id));

  // Resolves with whether the goal was saved, which is passed on to `submit`. A description of
  // only spaces is saved as undefined.
  async function saveForm() {
    const input = {
      ...form,
      title: title.trim(),
      description: description.trim() || undefined,
    };
    // Spaces alone satisfy `required`, so the trimmed title is tested before anything is sent.
    if (!input.title) return false;
    const isSaved = await saveAlone(() =>
      withErrorToast(
        storedGoal ? updateGoal(storedGoal.goal_id, input) : createGoal(input, formId),
        t('common.saveFailed'),
      ),
    );
    if (isSaved) onClose();
    // If the runner returns no result, this counts as not saved.
    return isSaved ?? false;
  }

  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <p className="text-muted">{t('profile.goalDefinition')}</p>
      <TextField
        required
        data-autofocus
        label={t('profile.goalTitle')}
        placeholder={t('profile.goalTitlePlaceholder')}
        maxLength={512}
        value={title}
        onChange={(event) => change({ title: event.target.value })}
      />
      <TextArea
        label={t('profile.goalDescription')}
        placeholder={t('profile.goalDescPlaceholder')}
        rows={3}
        value={description}
        onChange={(event) => change({ description: event.target.value })}
      />
      <DeadlinePicker value={due_at} onChange={(deadline) => change({ due_at: deadline })} />
      <Choice
        label={t('profile.goalKind')}
        value={kind}
        tabs={kinds.map((value) => ({ value, label: t(`labels.goalKind.${value}`) }))}
        onChange={(chosen) => change({ kind: chosen })}
        hint={t(`profile.goalKindHint.${shownKind(kind)}`)}
      />
      <Choice
        label={t('profile.goalStatus')}
        value={status}
        tabs={statuses.map((value) => ({ value, label: t(`labels.goalStatus.${value}`) }))}
        onChange={(chosen) => change({ status: chosen })}
        hint={t(`profile.goalStatusHint.${status}`)}
      />
      <SheetActions sticky busy={busy} disabled={!title.trim()} onCancel={onClose} />
    </Form>
  );
}
