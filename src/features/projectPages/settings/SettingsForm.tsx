import { useState } from 'react';
import { projectApi } from '#features/projects/api.ts';
import { applyIgnoreRules } from '#features/projects/device/binding.ts';
import { isProjectConflict } from '#features/projects/failures.ts';
import { parseIgnoreRules } from '#features/projects/parseIgnoreRules.ts';
import { projectLimits } from '#features/projects/projectLimits.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { LockIcon } from '#ui/icons/icons.ts';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { useLeaveGuard } from './useLeaveGuard.ts';

const textsOf = ({ name, description, ignore_rules }: ProjectRecord) => ({
  name,
  description,
  rules: ignore_rules.join('\n'),
});
type Texts = ReturnType<typeof textsOf>;

/** What others have written since the project was opened, in the fields in which the user has written otherwise. */
const othersTexts = (current: Texts, written: Partial<Texts>, opened: Texts): Partial<Texts> =>
  Object.fromEntries(
    Object.entries(current).filter(([name, text]) => {
      const field = name as keyof Texts;
      return field in written && text !== written[field] && text !== opened[field];
    }),
  );

/** The name of a project, what it is about, and the files that it leaves out. */
export function SettingsForm({ project }: { project: ProjectRecord }) {
  const { t } = useTranslation();
  const { project_id } = project;
  const { saving, change, confirm, dialog } = useProjectChanges();
  /** What the user has written in place of what is known. */
  const [written, setWritten] = useState<Partial<Texts>>({});
  /** How the project was when the writing began. */
  const [opened, setOpened] = useState<Texts>();
  /** What others have written since in the same fields. The next save takes its place. */
  const [others, setOthers] = useState<Partial<Texts>>({});
  const [wrong, setWrong] = useState<'name' | 'rules'>();
  const known = textsOf(project);
  const texts = { ...known, ...written };
  const isChanged =
    texts.name !== known.name ||
    texts.description !== known.description ||
    texts.rules.trim() !== known.rules;
  const canEdit = canEditProject(project.role);

  function write(text: Partial<Texts>): void {
    setWritten({ ...written, ...text });
    setOpened((before) => before ?? known);
    setWrong(undefined);
  }

  async function save(): Promise<boolean> {
    const name = texts.name.trim();
    const rules = parseIgnoreRules(texts.rules);
    if (!name || !rules) {
      setWrong(name ? 'rules' : 'name');
      return false;
    }
    const hasNewRules = rules.join('\n') !== known.rules;
    let changedElsewhere = false;
    return change({
      async work() {
        const current = textsOf(await useProjectStore.getState().fetchProject(project_id));
        const found = othersTexts(current, written, opened ?? known);
        setOthers(found);
        setOpened(current);
        changedElsewhere = Object.keys(found).length > 0;
        if (changedElsewhere) throw new Error('changed elsewhere');
        const saved = await projectApi.updateProject(project_id, {
          name: name === known.name ? undefined : name,
          description: texts.description === known.description ? undefined : texts.description,
          ignore_rules: hasNewRules ? rules : undefined,
        });
        useProjectStore.getState().upsertProject(saved);
        setWritten({});
        setOpened(undefined);
        if (hasNewRules) void applyIgnoreRules(project_id, saved.ignore_rules);
      },
      done: 'projects.settings.saved',
      failed(failure) {
        if (changedElsewhere) return 'ui2.sourceEdit.conflict';
        return isProjectConflict(failure)
          ? 'projects.polish.nameTaken'
          : 'projects.settings.saveFailed';
      },
    });
  }

  const { follow, forget } = useOfferedWords(
    'project',
    isChanged ? Object.values(written).join('\n\n') : '',
  );
  useLeaveGuard(
    isChanged && !saving,
    // Of a project that has just been deleted there is nothing to save.
    () => useProjectStore.getState().projects[project_id] !== undefined,
    async () => {
      const mayLeave = await confirm({
        title: t('projects.polish.unsavedTitle'),
        description: t('projects.polish.unsavedDescription'),
        confirmLabel: t('projects.polish.discard'),
        danger: true,
      });
      if (mayLeave) forget();
      return mayLeave;
    },
  );

  const field = { readOnly: !canEdit, disabled: saving };
  const saidByOthers = (text?: string) =>
    text !== undefined && (
      <>
        {t('ui2.sourceEdit.conflict')}
        <span className="block whitespace-pre-wrap text-ink">{text}</span>
      </>
    );
  return (
    <>
      {!canEdit && <Notice icon={<LockIcon size={16} />}>{t('projects.settings.readOnly')}</Notice>}
      <Form className="grid gap-5" onSubmit={() => follow(save())}>
        <TextField
          {...field}
          label={t('projects.settings.name')}
          value={texts.name}
          maxLength={projectLimits.name}
          error={(wrong === 'name' && t('projects.form.nameRequired')) || saidByOthers(others.name)}
          onChange={({ target }) => write({ name: target.value })}
        />
        <TextArea
          {...field}
          label={t('projects.settings.description')}
          rows={4}
          value={texts.description}
          maxLength={projectLimits.description}
          placeholder={canEdit ? t('projects.form.descriptionPlaceholder') : undefined}
          error={saidByOthers(others.description)}
          onChange={({ target }) => write({ description: target.value })}
        />
        <div className="grid gap-1.5">
          <TextArea
            {...field}
            label={t('projects.settings.ignoreRules')}
            className="font-mono text-sm"
            rows={6}
            spellCheck={false}
            value={texts.rules}
            placeholder={canEdit ? '*.log\nsecrets/' : undefined}
            error={
              (wrong === 'rules' && t('projects.settings.tooManyRules')) ||
              saidByOthers(others.rules)
            }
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
