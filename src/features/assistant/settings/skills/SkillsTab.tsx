/*
 * Shows the user's skills with their editor, and the library below them. `SkillsTab` holds what is
 * shared by the rows: the confirmation dialog and the skill being edited. Each row carries out its
 * own deletion, while editing goes up to the tab, which opens the single `SkillEditor`. Lists,
 * editor and rows meet in the assistant store, so a change made in one place reaches the others.
 */
import { useTranslation } from '#i18n/texts.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { useEdited } from '#ui/saving/useEdited.ts';
import { type Confirm, useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { deletionFailure, expectUnchanged } from '../changedElsewhere.ts';
import { OwnList } from '../OwnList.tsx';
import type { Skill } from '../records.ts';
import { useStoredPart } from '../useStoredPart.ts';
import { SkillEditor } from './SkillEditor.tsx';
import { skillForm } from './skillForm.ts';
import { SkillLibrary } from './SkillLibrary.tsx';

interface SkillRowProps {
  skill: Skill;
  /**
   * Comes from the tab, so that one dialog serves all rows.
   */
  confirm: Confirm;
  onEdit: () => void;
}

function SkillRow({ skill, confirm, onEdit }: SkillRowProps) {
  const { t } = useTranslation();
  const show = useToast();
  // Each row has its own saving state, so a deletion doesn't disable the buttons of other rows.
  const { saving, save } = useSaving();
  const { skill_id: id, title, name, description, library_id } = skill;
  // True while the store lists this skill as being saved. The edit button then shows progress, and
  // deletion can't be started from this row.
  const isFormSaving = useAssistantStore(({ savingIds }) => savingIds.includes(id));

  // Asks first, then compares the skill with the service's version, and only then deletes it. The
  // comparison must come before the deletion, which would otherwise discard a change that the user
  // hasn't seen.
  async function remove(): Promise<void> {
    const isConfirmed = await confirm({
      title: t('assistant.settings.skills.deleteTitle'),
      description: t('assistant.settings.skills.deleteDescription', { title, name }),
      confirmLabel: t('assistant.settings.skills.delete'),
      danger: true,
    });
    if (!isConfirmed) return;
    await save(async () => {
      const { loadSkills, removeSkill } = useAssistantStore.getState();
      // Loads the list again, because the stored one may be outdated. If the row shows the
      // description "Old" but the service now has "New", `expectUnchanged` throws and nothing is
      // deleted. `skillForm` limits the comparison to the four editable fields.
      const latest = (await loadSkills(true)).find(({ skill_id }) => skill_id === id);
      if (latest) expectUnchanged(skillForm(skill), skillForm(latest));
      // A skill that is already gone counts as deleted: the comparison is skipped, and the row is
      // still removed.
      await assistantApi.deleteSkill(id).catch(ignoreNotFound);
      // Runs only after the service has answered, so a failed deletion leaves the row in place.
      removeSkill(id);
      show(t('assistant.settings.skills.deleted'), 'success');
    }, deletionFailure);
  }

  return (
    <li className="flex items-center gap-3 py-3 pr-2 pl-4">
      <SparklesIcon size={18} className="shrink-0 text-muted" />
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <span className="font-medium wrap-anywhere">{title}</span>
          <Badge mono>/{name}</Badge>
          {library_id && <Badge>{t('assistant.settings.skills.fromLibrary')}</Badge>}
        </div>
        <p className="text-muted wrap-anywhere">{description}</p>
      </div>
      <div className="flex shrink-0">
        <EditIconButton
          label={t('common.editNamed', { name: title })}
          disabled={saving}
          loading={isFormSaving}
          onClick={onEdit}
        />
        <DeleteIconButton
          label={t('common.deleteNamed', { name: title })}
          disabled={saving || isFormSaving}
          onClick={() => void remove()}
        />
      </div>
    </li>
  );
}

/** Shows the user's skills for the assistant, and the library of ready-made ones. */
export function SkillsTab() {
  const { t } = useTranslation();
  const loaded = useStoredPart('skills');
  const [confirm, dialog] = useConfirm();
  // `opening` is the editor's key. When it changes, React mounts a new editor, so typed text,
  // marks and failed inputs don't carry over to another skill.
  const { opening, edited, edit, close } = useEdited<{ item?: Skill }>();

  return (
    <>
      <OwnList
        kind="skills"
        title={t('assistant.settings.skills.mine')}
        icon={SparklesIcon}
        loaded={loaded}
        onCreate={() => edit({})}
        renderRow={(skill) => (
          <SkillRow
            key={skill.skill_id}
            skill={skill}
            confirm={confirm}
            onEdit={() => edit({ item: skill })}
          />
        )}
      >
        <SkillEditor key={opening} edited={edited} onClose={close} />
        {dialog}
      </OwnList>
      <SkillLibrary />
    </>
  );
}
