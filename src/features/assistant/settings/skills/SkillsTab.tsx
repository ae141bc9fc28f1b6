import { useState } from 'react';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { useTranslation } from '#texts/texts.ts';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { OwnList } from '../OwnList.tsx';
import type { Skill } from '../records.ts';
import { useStoredPart } from '../useStoredPart.ts';
import { SkillEditor } from './SkillEditor.tsx';
import { SkillLibrary } from './SkillLibrary.tsx';
import { SkillRow } from './SkillRow.tsx';

/** What the assistant knows how to do, and what it could learn. */
export function SkillsTab() {
  const { t } = useTranslation();
  const show = useToast();
  const loaded = useStoredPart('skills');
  const [confirm, dialog] = useConfirm();
  const [edited, setEdited] = useState<{ item?: Skill }>();
  // One change at a time, of the skills and of the library.
  const changing = useSaving();
  const [busyId, setBusyId] = useState<string>();

  async function remove({ skill_id: id, name, title }: Skill): Promise<void> {
    const wanted = await confirm({
      title: t('assistant.settings.skills.deleteTitle'),
      description: t('assistant.settings.skills.deleteDescription', { title, name }),
      confirmLabel: t('assistant.settings.skills.delete'),
      danger: true,
    });
    if (!wanted) return;
    await changing.save(async () => {
      setBusyId(id);
      await assistantApi.deleteSkill(id).catch(ignoreNotFound);
      useAssistantStore.getState().removeSkill(id);
      show(t('assistant.settings.skills.deleted'), 'success');
    }, t('common.deleteFailed'));
  }

  return (
    <>
      <OwnList
        kind="skills"
        title={t('assistant.settings.skills.mine')}
        icon={SparklesIcon}
        loaded={loaded}
        onCreate={() => setEdited({})}
        renderRow={(skill) => (
          <SkillRow
            key={skill.skill_id}
            skill={skill}
            disabled={changing.saving && busyId === skill.skill_id}
            onEdit={() => setEdited({ item: skill })}
            onDelete={() => void remove(skill)}
          />
        )}
      >
        <SkillEditor edited={edited} onClose={() => setEdited(undefined)} />
        {dialog}
      </OwnList>
      <SkillLibrary {...changing} />
    </>
  );
}
