/*
 * Shows the chosen folder on a button and offers the loaded folders in a menu. The parent owns the
 * choice, including the folder's name, so the button has a label before anything is loaded. Once
 * the list is there, it takes precedence over the parent's copy, and a choice that is missing from
 * it is cleared.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { knowledgeFoldersApi } from '#features/knowledge/api.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';

interface Folder {
  id: number;
  name: string;
}

interface KnowledgeFolderPickerProps {
  value?: Folder;
  onChange: (folder?: Folder) => void;
  disabled: boolean;
}

/** Lets the user choose the knowledge folder for a note. The folders are loaded each time the menu opens. */
export function KnowledgeFolderPicker({ value, onChange, disabled }: KnowledgeFolderPickerProps) {
  const { t } = useTranslation();
  // Becomes true when the menu first opens and stays true, so no folders are requested for a
  // picker that is never opened.
  const [isWanted, setWanted] = useState(false);
  const folders = useLoaded(isWanted ? 'folders' : undefined, () =>
    knowledgeFoldersApi.listKnowledgeFolders(),
  );
  function show(): void {
    // The first opening starts loading by setting the key. Later the key stays the same, so the
    // list has to be refreshed explicitly.
    if (isWanted) void folders.refresh();
    else setWanted(true);
  }
  // Use the loaded folder, because it may have been renamed or deleted on another device.
  const chosen = folders.value ? folders.value.find(({ id }) => id === value?.id) : value;
  const name = chosen?.name ?? t('knowledge.noFolder');
  // Stays false until a list has loaded, because `chosen` is the parent's value until then. With
  // folder 4 chosen and only 1 and 2 in the list, it becomes true. A renamed folder still matches
  // by id, so just the label changes.
  const isGone = value !== undefined && chosen === undefined;
  // Calls the latest `onChange` without making it a dependency. A parent that passes a new
  // function on each render therefore doesn't run the effect again.
  const clearFolder = useEffectEvent(() => onChange(undefined));
  // Clearing changes the parent's state, which must not happen while this component renders.
  useEffect(() => {
    if (isGone) clearFolder();
  }, [isGone]);

  function choose(folderId: string): void {
    // The menu works with strings, so ids are compared as strings. "0" matches no folder here,
    // which makes the next line report undefined and so removes the choice.
    const folder = folders.value?.find(({ id }) => String(id) === folderId);
    // Only the id and name are passed on, not the whole loaded record.
    onChange(folder && { id: folder.id, name: folder.name });
  }
  return (
    <DropdownMenu.Root modal={false} onOpenChange={(open) => open && show()}>
      <DropdownMenu.Trigger>
        <Button
          variant="ghost"
          size="sm"
          className="max-w-48"
          disabled={disabled}
          aria-label={`${t('knowledge.folder')} · ${name}`}
        >
          <FolderIcon size={15} className="shrink-0" />
          <span className="truncate">{name}</span>
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content>
        <DropdownMenu.RadioGroup value={String(chosen?.id ?? 0)} onValueChange={choose}>
          <DropdownMenu.RadioItem mark="check" value="0">
            {t('knowledge.noFolder')}
          </DropdownMenu.RadioItem>
          {folders.value?.map((folder) => (
            <DropdownMenu.RadioItem key={folder.id} mark="check" value={String(folder.id)}>
              {folder.name}
            </DropdownMenu.RadioItem>
          ))}
        </DropdownMenu.RadioGroup>
        {folders.loading && (
          <output aria-label={t('common.loading')} className="grid place-items-center p-2">
            <Spinner size={16} />
          </output>
        )}
        {folders.error !== undefined && (
          <LoadFailedView variant="inline" cause={folders.error} onRetry={folders.reload} />
        )}
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
