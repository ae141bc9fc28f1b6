/*
 * Connects three hooks to the fields of the settings form. `useProjectTexts` holds the texts and
 * knows how to save them, `useProjectChanges` runs the saving and provides the confirmation
 * dialog, and `useUnsavedSettings` guards against leaving with changes. Submitting passes `save`
 * through `submit` instead of calling it directly, so that the guard knows of every attempt to
 * save. Members without the right to edit see the same fields as read-only, with a notice and
 * without a save button.
 */
import { projectLimits } from '#features/projects/projectLimits.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { LockIcon } from '#ui/icons/icons.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { useProjectTexts } from './useProjectTexts.ts';
import { useUnsavedSettings } from './useUnsavedSettings.ts';

/** Shows a form for the name, the description and the ignore rules of a project. */
export function SettingsForm({ project }: { project: ProjectRecord }) {
  const { t } = useTranslation();
  // `confirm` only has an effect on screen through the `dialog` of the same call, so `dialog` must
  // stay in the output below.
  const { saving, change, confirm, dialog } = useProjectChanges();
  // The hook saves through this component's `change`, which ties `saving`, and with it the loading
  // state of the button, to the request.
  const { texts, isChanged, changedTexts, invalidField, changeTexts, save } = useProjectTexts(
    project,
    change,
  );
  const canEdit = canEditProject(project.role);
  // While a save is running, `isUnsaved` is false and leaving asks nothing. If the save fails, the
  // texts still differ, so it becomes true again. `changedTexts` is passed in either case, because
  // a failure after leaving needs it to give the texts back.
  const submit = useUnsavedSettings({
    projectId: project.project_id,
    isUnsaved: isChanged && !saving,
    changedTexts,
    confirm,
  });

  return (
    <>
      {!canEdit && <Notice icon={<LockIcon size={16} />}>{t('projects.settings.readOnly')}</Notice>}
      <Form className="grid gap-5" onSubmit={() => submit(save)}>
        <TextField
          readOnly={!canEdit}
          label={t('projects.settings.name')}
          value={texts.name}
          maxLength={projectLimits.name}
          error={invalidField === 'name' && t('projects.form.nameRequired')}
          onChange={({ target }) => changeTexts({ name: target.value })}
        />
        <TextArea
          readOnly={!canEdit}
          label={t('projects.settings.description')}
          rows={4}
          value={texts.description}
          // `maxLength` would cut off the end of a pasted text, so the form shows an error instead.
          data-limit={projectLimits.description}
          placeholder={canEdit ? t('projects.form.descriptionPlaceholder') : undefined}
          onChange={({ target }) => changeTexts({ description: target.value })}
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
            error={invalidField === 'rules' && t('projects.settings.tooManyRules')}
            onChange={({ target }) => changeTexts({ rules: target.value })}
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
