/*
 * Shows the folders as a scrollable list of toggle buttons, narrowed down by a search text. It
 * keeps no state of its own: the parent passes in the query and the chosen id, and learns about a
 * click through `onChoose`. The choice of no folder travels the same way, as id 0.
 */
import type { ReactNode } from 'react';
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { useTranslation } from '#i18n/texts.ts';
import { CheckIcon, FolderIcon, FolderMinusIcon } from '#ui/icons/icons.ts';
import { useChosenInView } from '#ui/list/useChosenInView.ts';
import type { KnowledgeFolderRecord } from './calls.ts';

interface FolderOptionsProps {
  folders: readonly KnowledgeFolderRecord[];
  /** Only folders whose name contains this text are shown. */
  query: string;
  /** 0 if no folder is chosen. */
  chosenId: number;
  disabled: boolean;
  onChoose: (folderId: number) => void;
}

/** Lists the folders to choose from, with an option for no folder. */
export function FolderOptions({
  folders,
  query,
  chosenId,
  disabled,
  onChoose,
}: FolderOptionsProps) {
  const { t } = useTranslation();
  const list = useChosenInView<HTMLFieldSetElement>(chosenId);
  const normalizedQuery = normalizeSearchText(query);
  // Both sides are normalized alike before they are compared. An empty query is contained in every
  // name, so it keeps all folders.
  const found = folders.filter(({ name }) => normalizeSearchText(name).includes(normalizedQuery));

  // Builds one row. A count of 0 is still shown, because only `undefined` hides it. The check mark
  // of the other rows is invisible rather than absent, so that names and counts keep their place
  // when the choice moves.
  const option = (id: number, icon: ReactNode, name: string, count?: number) => (
    <button
      key={id}
      type="button"
      aria-pressed={id === chosenId}
      className="vl-menu-row w-full text-left enabled:hover:bg-accent-soft aria-pressed:bg-accent-soft"
      onClick={() => onChoose(id)}
    >
      {icon}
      <span className="min-w-0 flex-1 truncate">{name}</span>
      {count !== undefined && <span className="text-xs text-muted">{count}</span>}
      <CheckIcon size={16} className={id === chosenId ? 'text-accent' : 'invisible'} />
    </button>
  );
  // Disabling the fieldset disables all buttons in it. The row for no folder disappears during a
  // search, as it has no name to match.
  return (
    <fieldset
      ref={list}
      aria-label={t('knowledge.chooseFolder')}
      className="grid max-h-64 min-w-0 grid-cols-1 gap-1 overflow-y-auto"
      disabled={disabled}
    >
      {!normalizedQuery && option(0, <FolderMinusIcon size={16} />, t('knowledge.noFolder'))}
      {found.map(({ id, name, moment_count }) =>
        option(id, <FolderIcon size={16} />, name, moment_count),
      )}
      {normalizedQuery && found.length === 0 && (
        <p className="py-3 text-center text-sm text-muted">{t('knowledge.noMatchingFolders')}</p>
      )}
    </fieldset>
  );
}
