/*
 * Shows a section with one button for all entries and one for each folder, and marks the chosen
 * one. It holds no choice of its own: a click passes an id to onChoose, and the parent sends back
 * the new chosenId. Id 0 stands for all entries, so it must never belong to a real folder. The
 * buttons share one nav, which handles their key events and is scrolled to the chosen folder.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { BookOpenIcon, FolderIcon, FolderPlusIcon } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { useChosenInView } from '#ui/list/useChosenInView.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { KnowledgeFolderRecord } from '../calls.ts';

interface KnowledgeFoldersProps {
  /**
   * Shown in the order given. The ids also serve as React keys beside the 0 of the first button,
   * so they must be unique.
   */
  folders: readonly KnowledgeFolderRecord[];
  /** 0 for all folders. */
  chosenId: number;
  onChoose: (folderId: number) => void;
  onCreate: () => void;
}

/** Lists the folders beside their contents, or above them on a narrow screen. */
export function KnowledgeFolders({ folders, chosenId, onChoose, onCreate }: KnowledgeFoldersProps) {
  const { t } = useTranslation();
  const create = t('knowledge.createFolder');
  // Scrolls to the chosen folder, and again when a new folder appears in the list.
  const row = useChosenInView<HTMLElement>(folders.find(({ id }) => id === chosenId));
  // The button for all entries passes no count and shows none, while an empty folder shows 0,
  // because the check is against undefined. An unchosen button gets undefined instead of false,
  // since React would write aria-current="false" and the aria-[current] style matches the mere
  // presence of the attribute.
  const choice = (id: number, icon: ReactNode, name: string, count?: number) => (
    <button
      key={id}
      type="button"
      aria-current={id === chosenId || undefined}
      className="vl-menu-row max-w-60 shrink-0 text-left hover:bg-accent-soft aria-[current]:bg-accent-soft lg:w-full lg:max-w-none"
      onClick={() => onChoose(id)}
    >
      {icon}
      <span className="min-w-0 flex-1 truncate">{name}</span>
      {count !== undefined && <span className="text-xs text-muted tabular-nums">{count}</span>}
    </button>
  );
  return (
    <PageSection
      title={t('knowledge.folders')}
      action={
        <Button
          variant="ghost"
          size="icon-sm"
          className="vl-reach -mr-2"
          aria-label={create}
          tooltip
          onClick={onCreate}
        >
          <FolderPlusIcon size={17} />
        </Button>
      }
    >
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- handles key events of its buttons */}
      <nav
        ref={row}
        aria-label={t('knowledge.chooseFolder')}
        className="flex gap-1 max-lg:overflow-x-auto sm:max-lg:flex-wrap lg:flex-col"
        onKeyDown={(event) => handleListKeyNav(event, 'button')}
      >
        {choice(0, <BookOpenIcon size={16} />, t('knowledge.all'))}
        {folders.map(({ id, name, moment_count }) =>
          choice(id, <FolderIcon size={16} />, name, moment_count),
        )}
      </nav>
    </PageSection>
  );
}
