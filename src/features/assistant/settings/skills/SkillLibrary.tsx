/*
 * Lists the library's skills as cards and installs the one that the user picks. The list comes
 * from the assistant store through `useStoredPart`, and an installed skill goes back into the same
 * store, where the user's own list reads it. One saving flag covers all cards, so the others are
 * disabled during an installation, and `addedId` tells which card shows the progress.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CheckIcon, PlusIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import type { LibrarySkill } from '../records.ts';
import { useStoredPart } from '../useStoredPart.ts';

/** Lists ready-made skills that the user can add. */
export function SkillLibrary() {
  const { t } = useTranslation();
  const show = useToast();
  const { saving, save } = useSaving();
  const loaded = useStoredPart('library');
  // The library id of the skill being installed, or undefined if there is none.
  const [addedId, setAddedId] = useState<string>();

  const add = ({ library_id: id, title }: LibrarySkill) =>
    save(async () => {
      setAddedId(id);
      // `finally` clears the id after a failure too, and then passes the result or the failure on.
      // Without it, `addedId` would still name this card after the installation has ended.
      const skill = await assistantApi.installSkill(id).finally(() => setAddedId(undefined));
      // Stores the skill that the service returned, so the user's list can show it without being
      // loaded again.
      useAssistantStore.getState().putSkill(skill);
      show(t('assistant.settings.skills.installed', { title }), 'success');
    }, t('assistant.settings.skills.installFailed'));

  const title = t('assistant.settings.skills.library');
  return (
    <PageSection title={title}>
      <LoadedView
        loaded={loaded}
        variant="inline"
        message={t('assistant.settings.skills.libraryFailed')}
        placeholder={<Skeleton className="h-40" />}
      >
        {(skills) =>
          skills.length === 0 ? (
            <EmptyState
              compact
              icon={SparklesIcon}
              title={t('assistant.settings.skills.libraryEmpty')}
            />
          ) : (
            <ul aria-label={title} className="grid gap-3 text-sm sm:grid-cols-2">
              {skills.map((skill) => (
                <LibraryCard
                  key={skill.library_id}
                  skill={skill}
                  disabled={saving}
                  adding={skill.library_id === addedId}
                  onAdd={() => void add(skill)}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
    </PageSection>
  );
}

interface LibraryCardProps {
  skill: LibrarySkill;
  /**
   * True for every card while one skill is being installed.
   */
  disabled: boolean;
  /**
   * True only for the card whose skill is being installed.
   */
  adding: boolean;
  onAdd: () => void;
}

/**
 * An installed skill gets a disabled button with a check mark, so it can't be added again from
 * here. Otherwise the state depends on both flags: with three cards and the second one being
 * added, the first and third are disabled, while the second shows its loading state instead.
 */
function LibraryCard({ skill, disabled, adding, onAdd }: LibraryCardProps) {
  const { t } = useTranslation();
  const { title, category, description, installed } = skill;
  return (
    <li className="vl-card flex flex-col items-start gap-2 p-4">
      <div className="flex w-full items-start justify-between gap-2">
        <h3 className="min-w-0 font-medium wrap-anywhere">{title}</h3>
        {category && <Badge>{category}</Badge>}
      </div>
      <p className="flex-1 text-muted wrap-anywhere">{description}</p>
      {installed ? (
        <Button variant="ghost" size="sm" disabled className="-ml-3">
          <CheckIcon size={15} />
          {t('assistant.settings.skills.added')}
        </Button>
      ) : (
        <Button
          variant="secondary"
          size="sm"
          disabled={disabled && !adding}
          loading={adding}
          onClick={onAdd}
        >
          <PlusIcon size={15} />
          {t('assistant.settings.skills.add')}
        </Button>
      )}
    </li>
  );
}
