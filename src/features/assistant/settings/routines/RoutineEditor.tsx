/*
 * Creates or edits a routine in a sheet. `RoutineEditor` controls the sheet and the saving state,
 * and `SheetForm` inside it holds the fields. On submission, the form values are first converted
 * by `readRoutineForm`, which either yields the input or names a wrong field. Valid input goes to
 * `saveRoutine` together with the latest known routine and the inputs of earlier failed attempts.
 * The sheet closes only after a success.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { errorCommonCode, isQuotaError } from '#transport/failures/errors.ts';
import { Form } from '#ui/form/Form.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { ChangedElsewhere } from '../changedElsewhere.ts';
import type { Routine } from '../records.ts';
import { EventFields } from './EventFields.tsx';
import {
  readRoutineForm,
  type RoutineField,
  type RoutineForm,
  type RoutineText,
  routineForm,
  routineLimits,
} from './routineForm.ts';
import { saveRoutine } from './saveRoutine.ts';
import { ScheduleFields } from './ScheduleFields.tsx';

/**
 * The saving state comes from `RoutineEditor` instead of a hook in the form, because the sheet
 * around the form needs it too.
 */
interface SheetFormProps extends ReturnType<typeof useSaving> {
  /** Undefined for a new routine. */
  routine?: Routine;
  onClose: () => void;
}

/**
 * Mounted only while something is being edited, so errors and failed inputs don't carry over to
 * the next time the sheet is opened.
 */
function SheetForm({ routine, saving, save, onClose }: SheetFormProps) {
  const { t } = useTranslation();
  const show = useToast();
  const { routines, whileSaving } = useAssistantStore();
  /** Undefined if somebody else has deleted the routine. Saving then creates it again. */
  const latest = routines?.find(({ routine_id }) => routine_id === routine?.routine_id);
  // A routine has no version field, so the JSON text of its form values is used as one. It is
  // undefined for a new routine and for one that is no longer in the store. The form then starts
  // from `routine`, if there is one.
  const { form, change, submit } = useSharedForm(
    routineForm(latest ?? routine),
    latest && JSON.stringify(routineForm(latest)),
    ['name', 'instructions'],
  );
  // At most one field is marked at a time, because `readRoutineForm` reports a single one.
  const [wrong, setWrong] = useState<RoutineField>();
  /** The service may have saved one of these although its response was lost. */
  const [failedInputs, setFailedInputs] = useState<RoutineText[]>([]);

  // The specific causes are checked first, and whatever remains gets the general text. A
  // validation error from the service is reported as an invalid schedule.
  function failureText(failure: unknown): string {
    if (failure instanceof ChangedElsewhere) return t('profile.resourceConflict');
    if (isQuotaError(failure)) return t('assistant.settings.routines.quotaExceeded');
    return errorCommonCode(failure) === 'COMMON_ERROR_CODE_VALIDATION_FAILED'
      ? t('assistant.settings.routines.invalidSchedule')
      : t('assistant.settings.routines.saveFailed');
  }

  // Resolves to false for wrong input as well as for a failed request. In both cases the sheet
  // stays open with the values that the user entered.
  async function saveForm(): Promise<boolean> {
    const input = readRoutineForm(form);
    // A string is the name of the wrong field, not an input. For example, `name` puts the message
    // under the name field, and nothing is sent.
    if (typeof input === 'string') {
      setWrong(input);
      return false;
    }
    // `latest` is preferred, so that `saveRoutine` gets the state that the store has now, not the
    // one from when the sheet was opened.
    const isSaved = await save(
      () =>
        whileSaving(routine?.routine_id, () => saveRoutine(input, latest ?? routine, failedInputs)),
      failureText,
    );
    if (!isSaved) {
      // Added to the list instead of replacing it. After two failures, the third attempt passes
      // both earlier inputs, since either of them may have reached the service.
      setFailedInputs([...failedInputs, input]);
      return false;
    }
    show(t('assistant.settings.routines.saved'), 'success');
    onClose();
    return true;
  }

  // Any edit removes the error mark, even one in another field. The input is checked again on the
  // next submission.
  function edit(changes: Partial<RoutineForm>): void {
    change(changes);
    setWrong(undefined);
  }
  const required = (name: RoutineField) => wrong === name && t('assistant.settings.required');

  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <TextField
        data-autofocus
        label={t('assistant.settings.routines.form.name')}
        placeholder={t('assistant.settings.routines.form.namePlaceholder')}
        maxLength={routineLimits.name}
        value={form.name}
        error={required('name')}
        onChange={({ target }) => edit({ name: target.value })}
      />
      <TextArea
        rows={4}
        label={t('assistant.settings.routines.form.instructions')}
        placeholder={t('assistant.settings.routines.form.instructionsPlaceholder')}
        data-limit={routineLimits.instructions}
        value={form.instructions}
        error={required('instructions')}
        onChange={({ target }) => edit({ instructions: target.value })}
      />
      <SkillField skillName={form.skill_name} onChange={(skill_name) => edit({ skill_name })} />
      <div className="grid gap-1.5">
        <span className="vl-label">{t('assistant.settings.routines.form.trigger')}</span>
        <SegmentedTabs
          label={t('assistant.settings.routines.form.trigger')}
          value={form.mode}
          tabs={(['schedule', 'event'] as const).map((value) => ({
            value,
            label: t(`assistant.settings.routines.form.${value}`),
          }))}
          onChange={(mode) => edit({ mode })}
        />
      </div>
      {form.mode === 'schedule' ? (
        <ScheduleFields form={form} change={edit} wrong={wrong} />
      ) : (
        <EventFields form={form} change={edit} />
      )}
      <SheetActions
        sticky
        busy={saving}
        cancelLabel={t('assistant.settings.routines.form.cancel')}
        onCancel={onClose}
      >
        {t(`assistant.settings.routines.form.${routine ? 'save' : 'create'}`)}
      </SheetActions>
    </Form>
  );
}

interface SkillFieldProps {
  skillName: string;
  onChange: (skillName: string) => void;
}

function SkillField({ skillName, onChange }: SkillFieldProps) {
  const { t } = useTranslation();
  const skills = useAssistantStore((store) => store.skills) ?? [];
  // A routine may name a skill that isn't in the list, for instance while the skills haven't been
  // loaded. With the name `recap` and no skills, the options are the empty choice and `/recap`, so
  // the select can still show the current value.
  const isKnown = !skillName || skills.some(({ name }) => name === skillName);
  return (
    <SelectField
      label={t('assistant.settings.routines.form.skill')}
      value={skillName}
      options={[
        { value: '', label: t('assistant.settings.routines.form.noSkill') },
        ...(isKnown ? [] : [{ value: skillName, label: `/${skillName}` }]),
        ...skills.map(({ name, title }) => ({ value: name, label: `${title} · /${name}` })),
      ]}
      onChange={onChange}
    />
  );
}

interface RoutineEditorProps {
  /** Undefined while the sheet is closed. Without `item`, the sheet creates a new routine. */
  edited?: { item?: Routine };
  onClose: () => void;
}

export function RoutineEditor({ edited, onClose }: RoutineEditorProps) {
  const { t } = useTranslation();
  // Called here so that the state outlives the form, which is unmounted as soon as `edited` is
  // undefined.
  const saving = useSaving();
  return (
    <EditorSheet
      hidesWhileSaving
      open={edited !== undefined}
      saving={saving.saving}
      onClose={onClose}
      title={t(`assistant.settings.routines.form.${edited?.item ? 'editTitle' : 'createTitle'}`)}
      width="min(36rem, 100%)"
    >
      {edited && <SheetForm routine={edited.item} onClose={onClose} {...saving} />}
    </EditorSheet>
  );
}
