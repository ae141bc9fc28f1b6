import { projectLimits } from '#features/projects/projectLimits.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { LockIcon } from '#ui/icons/icons.ts';
import { useLeaveQuestion } from '#ui/page/useLeaveQuestion.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { useProjectTexts } from './useProjectTexts.ts';

/** Shows a form for the name, the description and the ignore rules of a project. */
export function SettingsForm({ project }: { project: ProjectRecord }) {
  const { t } = useTranslation();
  const { saving, change, confirm, dialog } = useProjectChanges();
  const { texts, words, isChanged, wrong, write, save } = useProjectTexts(project, change);
  const canEdit = canEditProject(project.role);
  const unsavedText = useUnsavedText(isChanged ? words : '');
  const isUnsaved = isChanged && !saving;
  useUnloadWarning(isUnsaved);
  useLeaveQuestion(
    (there, here) =>
      isUnsaved &&
      // Don't ask after the project was deleted, because its settings can't be saved any more.
      useProjectStore.getState().projects[project.project_id] !== undefined &&
      (here.pathname !== there.pathname || here.search !== there.search),
    async () => {
      const mayLeave = await confirm({
        title: t('projects.polish.unsavedTitle'),
        description: t('projects.polish.unsavedDescription'),
        confirmLabel: t('projects.polish.discard'),
        danger: true,
      });
      if (mayLeave) unsavedText.discard();
      return mayLeave;
    },
  );

  return (
    <>
      {!canEdit && <Notice icon={<LockIcon size={16} />}>{t('projects.settings.readOnly')}</Notice>}
      <Form className="grid gap-5" onSubmit={() => unsavedText.submit(save)}>
        <TextField
          readOnly={!canEdit}
          label={t('projects.settings.name')}
          value={texts.name}
          maxLength={projectLimits.name}
          error={wrong === 'name' && t('projects.form.nameRequired')}
          onChange={({ target }) => write({ name: target.value })}
        />
        <TextArea
          readOnly={!canEdit}
          label={t('projects.settings.description')}
          rows={4}
          value={texts.description}
          data-limit={projectLimits.description}
          placeholder={canEdit ? t('projects.form.descriptionPlaceholder') : undefined}
          onChange={({ target }) => write({ description: target.value })}
        />
        <div className="grid gap-1.5">
          <TextArea
            readOnly={!canEdit}
            label={t('projects.settings.ignoreRules')}
            className="font-mono text-sm"
            rows={6}
            spellCheck={false}
            value={texts.rules}
            placeholder={canEdit ? '*.log\nsecrets/' : undefined}
            error={wrong === 'rules' && t('projects.settings.tooManyRules')}
            onChange={({ target }) => write({ rules: target.value })}
          />
          <p className="text-xs text-pretty text-muted">{t('projects.settings.ignoreRulesHint')}</p>
        </div>
        {canEdit && (
          <Button
            type="submit"
            className="justify-self-start"
            loading={saving}
            disabled={!isChanged}
          >
            {t('projects.settings.save')}
          </Button>
        )}
      </Form>
      {dialog}
    </>
  );
}
