import { useTranslation } from '#texts/texts.ts';
import { errorCommonCode, isQuotaError } from '#transport/failures/errors.ts';
import { Form } from '#ui/form/Form.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import type { Routine, RoutineInput } from '../records.ts';
import { useInputForm } from '../useInputForm.ts';
import { EventFields } from './EventFields.tsx';
import {
  readRoutineForm,
  type RoutineField,
  type RoutineForm,
  routineForm,
  routineLimits,
} from './routineForm.ts';
import { ScheduleFields } from './ScheduleFields.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';

interface RoutineEditorProps {
  /** Open while there is one; without a routine it makes a new one. */
  edited?: { routine?: Routine };
  onClose: () => void;
}

export function RoutineEditor({ edited, onClose }: RoutineEditorProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const title = edited?.routine ? 'editTitle' : 'createTitle';
  return (
    <EditorSheet
      kind="routine"
      open={edited !== undefined}
      saving={saving}
      onClose={onClose}
      title={t(`assistant.settings.routines.form.${title}`)}
      width="min(36rem, 100%)"
    >
      {edited && (
        <RoutineFields routine={edited.routine} saving={saving} save={save} onClose={onClose} />
      )}
    </EditorSheet>
  );
}

interface RoutineFieldsProps extends ReturnType<typeof useSaving> {
  routine?: Routine;
  onClose: () => void;
}

function failureText(failure: unknown) {
  if (isQuotaError(failure)) return 'quotaExceeded';
  const isInvalid = errorCommonCode(failure) === 'COMMON_ERROR_CODE_VALIDATION_FAILED';
  return isInvalid ? 'invalidSchedule' : 'saveFailed';
}

function RoutineFields({ routine, saving, save, onClose }: RoutineFieldsProps) {
  const { t } = useTranslation();
  const { form, change, wrong, required, submit } = useInputForm<
    RoutineForm,
    RoutineInput,
    RoutineField
  >({
    begin: () => routineForm(routine),
    read: (fields) => readRoutineForm(fields, routine?.enabled ?? true),
    async keep(input) {
      const kept = routine
        ? await assistantApi.updateRoutine(routine.routine_id, input)
        : await assistantApi.createRoutine(input);
      useAssistantStore.getState().putRoutine(kept);
    },
    savedText: t('assistant.settings.routines.saved'),
    failureText: (failure) => t(`assistant.settings.routines.${failureText(failure)}`),
    save,
    onClose,
  });

  return (
    <Form className="grid gap-4" onSubmit={submit}>
      <TextField
        data-autofocus
        label={t('assistant.settings.routines.form.name')}
        placeholder={t('assistant.settings.routines.form.namePlaceholder')}
        maxLength={routineLimits.name}
        value={form.name}
        error={required('name')}
        onChange={({ target }) => change({ name: target.value })}
      />
      <TextArea
        rows={4}
        label={t('assistant.settings.routines.form.instructions')}
        placeholder={t('assistant.settings.routines.form.instructionsPlaceholder')}
        maxLength={routineLimits.instructions}
        value={form.instructions}
        error={required('instructions')}
        onChange={({ target }) => change({ instructions: target.value })}
      />
      <SkillField skillName={form.skill_name} onChange={(skill_name) => change({ skill_name })} />
      <div className="grid gap-1.5">
        <span className="vl-label">{t('assistant.settings.routines.form.trigger')}</span>
        <SegmentedTabs
          label={t('assistant.settings.routines.form.trigger')}
          value={form.mode}
          tabs={(['schedule', 'event'] as const).map((value) => ({
            value,
            label: t(`assistant.settings.routines.form.${value}`),
          }))}
          onChange={(mode) => change({ mode })}
        />
      </div>
      {form.mode === 'schedule' ? (
        <ScheduleFields {...{ form, change, wrong }} />
      ) : (
        <EventFields {...{ form, change }} />
      )}
      <SheetActions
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
