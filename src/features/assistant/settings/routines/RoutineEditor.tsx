import { useTranslation } from '#i18n/texts.ts';
import { errorCommonCode, isQuotaError } from '#transport/failures/errors.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { OwnEditor } from '../OwnEditor.tsx';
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
import { ScheduleFields } from './ScheduleFields.tsx';

interface RoutineEditorProps {
  /** Undefined while the window is closed. Without `item`, the window creates a new routine. */
  edited?: { item?: Routine };
  onClose: () => void;
}

function failureText(failure: unknown) {
  if (isQuotaError(failure)) return 'quotaExceeded';
  const isInvalid = errorCommonCode(failure) === 'COMMON_ERROR_CODE_VALIDATION_FAILED';
  return isInvalid ? 'invalidSchedule' : 'saveFailed';
}

export function RoutineEditor(editor: RoutineEditorProps) {
  const { t } = useTranslation();
  const { routines, putRoutine, loadRoutines } = useAssistantStore();
  return (
    <OwnEditor<Routine, RoutineForm, RoutineText, RoutineField>
      {...editor}
      kind="routines"
      items={routines}
      idOf={({ routine_id }) => routine_id}
      reloadItems={() => loadRoutines(true)}
      initialFields={routineForm}
      read={readRoutineForm}
      mergers={{
        mode: { describe: (mode) => t(`assistant.settings.routines.form.${mode}`) },
        repeat: { describe: (repeat) => t(`assistant.settings.routines.form.${repeat}`) },
      }}
      create={(input, deleted) =>
        assistantApi.createRoutine({ ...input, enabled: deleted?.enabled ?? true })
      }
      update={({ routine_id, enabled }, input) =>
        assistantApi.updateRoutine(routine_id, { ...input, enabled })
      }
      onSaved={putRoutine}
      failureText={(failure) => t(`assistant.settings.routines.${failureText(failure)}`)}
    >
      {({ form, change, wrong, required }) => (
        <>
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
            data-limit={routineLimits.instructions}
            value={form.instructions}
            error={required('instructions')}
            onChange={({ target }) => change({ instructions: target.value })}
          />
          <SkillField
            skillName={form.skill_name}
            onChange={(skill_name) => change({ skill_name })}
          />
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
        </>
      )}
    </OwnEditor>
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
