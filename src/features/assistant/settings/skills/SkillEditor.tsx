import { useTranslation } from '#texts/texts.ts';
import { errorCommonCode } from '#transport/failures/errors.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import type { Skill, SkillInput } from '../records.ts';
import { useInputForm } from '../useInputForm.ts';
import { readSkillForm, skillLimits } from './skillForm.ts';

interface SkillEditorProps {
  /** Open while there is one; without a skill it makes a new one. */
  edited?: { skill?: Skill };
  onClose: () => void;
}

export function SkillEditor({ edited, onClose }: SkillEditorProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const title = edited?.skill ? 'editTitle' : 'createTitle';
  return (
    <EditorSheet
      kind="skill"
      open={edited !== undefined}
      saving={saving}
      onClose={onClose}
      title={t(`assistant.settings.skills.form.${title}`)}
      width="min(36rem, 100%)"
    >
      {edited && <SkillFields skill={edited.skill} saving={saving} save={save} onClose={onClose} />}
    </EditorSheet>
  );
}

interface SkillFieldsProps extends ReturnType<typeof useSaving> {
  skill?: Skill;
  onClose: () => void;
}

const isNameTaken = (failure: unknown): boolean =>
  errorCommonCode(failure) === 'COMMON_ERROR_CODE_ALREADY_EXISTS';

function SkillFields({ skill, saving, save, onClose }: SkillFieldsProps) {
  const { t } = useTranslation();
  const { form, change, wrong, required, submit } = useInputForm<
    SkillInput,
    SkillInput,
    keyof SkillInput
  >({
    begin: () => ({
      name: skill?.name ?? '',
      title: skill?.title ?? '',
      description: skill?.description ?? '',
      instructions: skill?.instructions ?? '',
    }),
    read: readSkillForm,
    async keep(input) {
      const kept = skill
        ? await assistantApi.updateSkill(skill.skill_id, input)
        : await assistantApi.createSkill(input);
      useAssistantStore.getState().putSkill(kept);
    },
    savedText: t('assistant.settings.skills.saved'),
    failureText(failure, mark) {
      if (!isNameTaken(failure)) return t('assistant.settings.skills.saveFailed');
      mark('name');
      return t('assistant.settings.skills.nameTaken');
    },
    save,
    onClose,
  });

  return (
    <Form className="grid gap-4" onSubmit={submit}>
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
        maxLength={skillLimits.description}
        value={form.description}
        error={required('description')}
        onChange={({ target }) => change({ description: target.value })}
      />
      <TextArea
        rows={8}
        label={t('assistant.settings.skills.form.instructions')}
        placeholder={t('assistant.settings.skills.form.instructionsPlaceholder')}
        maxLength={skillLimits.instructions}
        value={form.instructions}
        error={required('instructions')}
        onChange={({ target }) => change({ instructions: target.value })}
      />
      <SheetActions
        busy={saving}
        cancelLabel={t('assistant.settings.skills.form.cancel')}
        onCancel={onClose}
      >
        {t(`assistant.settings.skills.form.${skill ? 'save' : 'create'}`)}
      </SheetActions>
    </Form>
  );
}
