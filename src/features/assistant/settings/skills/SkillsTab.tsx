import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { PlusIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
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
  const [edited, setEdited] = useState<{ skill?: Skill }>();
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
      await assistantApi.deleteSkill(id);
      useAssistantStore.getState().removeSkill(id);
      show(t('assistant.settings.skills.deleted'), 'success');
    }, t('common.deleteFailed'));
  }

  const title = t('assistant.settings.skills.mine');
  return (
    <>
      <PageSection
        title={title}
        action={
          <Button variant="secondary" size="sm" onClick={() => setEdited({})}>
            <PlusIcon size={15} />
            {t('assistant.settings.skills.create')}
          </Button>
        }
      >
        <p className="text-sm text-muted">{t('assistant.settings.skills.intro')}</p>
        <LoadedView
          loaded={loaded}
          variant="inline"
          message={t('assistant.settings.skills.loadFailed')}
          placeholder={<Skeleton variant="rows" rows={1} />}
        >
          {(skills) =>
            skills.length === 0 ? (
              <EmptyState
                compact
                icon={SparklesIcon}
                title={t('assistant.settings.skills.empty')}
                hint={t('assistant.settings.skills.emptyHint')}
              />
            ) : (
              <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
                {skills.map((skill) => (
                  <SkillRow
                    key={skill.skill_id}
                    skill={skill}
                    disabled={changing.saving && busyId === skill.skill_id}
                    onEdit={() => setEdited({ skill })}
                    onDelete={() => void remove(skill)}
                  />
                ))}
              </ul>
            )
          }
        </LoadedView>
        <SkillEditor edited={edited} onClose={() => setEdited(undefined)} />
        {dialog}
      </PageSection>
      <SkillLibrary {...changing} />
    </>
  );
}
