import { useTranslation } from '#i18n/texts.ts';
import { errorCommonCode } from '#transport/failures/errors.ts';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { OwnEditor } from '../OwnEditor.tsx';
import type { Skill, SkillInput } from '../records.ts';
import { readSkillForm, skillForm, skillLimits } from './skillForm.ts';

interface SkillEditorProps {
  /** Undefined while the window is closed. Without `item`, the window creates a new skill. */
  edited?: { item?: Skill };
  onClose: () => void;
}

const isNameTaken = (failure: unknown): boolean =>
  errorCommonCode(failure) === 'COMMON_ERROR_CODE_ALREADY_EXISTS';

export function SkillEditor(editor: SkillEditorProps) {
  const { t } = useTranslation();
  const { skills, putSkill, loadSkills } = useAssistantStore();
  return (
    <OwnEditor<Skill, SkillInput, SkillInput, keyof SkillInput>
      {...editor}
      kind="skills"
      items={skills}
      idOf={({ skill_id }) => skill_id}
      reloadItems={() => loadSkills(true)}
      initialFields={skillForm}
      read={readSkillForm}
      create={assistantApi.createSkill}
      update={({ skill_id }, input) => assistantApi.updateSkill(skill_id, input)}
      onSaved={putSkill}
      failureText={(failure, mark) => {
        if (!isNameTaken(failure)) return t('assistant.settings.skills.saveFailed');
        mark('name');
        return t('assistant.settings.skills.nameTaken');
      }}
    >
      {({ form, change, wrong, required }) => (
        <>
          <TextField
            data-autofocus
            label={t('assistant.settings.skills.form.title')}
            placeholder={t('assistant.settings.skills.form.titlePlaceholder')}
            maxLength={skillLimits.title}
            value={form.title}
            error={required('title')}
            onChange={({ target }) => change({ title: target.value })}
          />
          <div className="grid gap-1">
            <TextField
              className="font-mono lowercase"
              spellCheck={false}
              autoCapitalize="none"
              label={t('assistant.settings.skills.form.name')}
              placeholder="client-follow-up"
              maxLength={skillLimits.name}
              value={form.name}
              error={wrong === 'name' && t('assistant.settings.skills.form.nameInvalid')}
              onChange={({ target }) => change({ name: target.value })}
            />
            {wrong !== 'name' && (
              <p className="text-xs text-muted">{t('assistant.settings.skills.form.nameHint')}</p>
            )}
          </div>
          <TextArea
            rows={2}
            label={t('assistant.settings.skills.form.description')}
            placeholder={t('assistant.settings.skills.form.descriptionPlaceholder')}
            data-limit={skillLimits.description}
            value={form.description}
            error={required('description')}
            onChange={({ target }) => change({ description: target.value })}
          />
          <TextArea
            rows={8}
            label={t('assistant.settings.skills.form.instructions')}
            placeholder={t('assistant.settings.skills.form.instructionsPlaceholder')}
            data-limit={skillLimits.instructions}
            value={form.instructions}
            error={required('instructions')}
            onChange={({ target }) => change({ instructions: target.value })}
          />
        </>
      )}
    </OwnEditor>
  );
}
